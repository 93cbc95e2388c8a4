/** Runs `call`. An error is reported like any uncaught one, but stops neither other listeners nor the caller. */
export function callSafely<Result>(call: () => Result): Result | undefined {
  try {
    return call()
  } catch (error) {
    queueMicrotask(() => {
      throw error
    })
    return undefined
  }
}

/** Calls all listeners, including those that are removed while it runs. */
export function tellAll<Arguments extends unknown[]>(listeners: Iterable<(...args: Arguments) => void>, ...args: Arguments) {
  for (const listener of [...listeners]) callSafely(() => listener(...args))
}
