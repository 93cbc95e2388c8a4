/** Replaces the request client in the sandbox, which only handles operations. */
export function http(): never {
  throw new Error('The sandbox answers operations, it does not call them')
}

export { http as isRequestRejection, http as openCaptcha }
