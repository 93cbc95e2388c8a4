/** Stands in for the request client while the sandbox runs: it answers operations and calls none. */
export function http(): never {
  throw new Error('The sandbox answers operations, it does not call them')
}

export { http as isRequestRejection, http as openCaptcha }
