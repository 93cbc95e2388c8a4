/** Replaces the app's request client in the sandbox: the sandbox imports the app's operations, but never sends requests. */
export function http(): never {
  throw new Error('The sandbox answers operations, it does not call them')
}

export { http as isRequestRejection, http as openCaptcha }
