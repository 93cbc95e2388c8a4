/** A fault of one listener is reported like any other error, and stops neither the rest nor the caller. */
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

/** Also those hear it that leave meanwhile. */
export function tellAll<Arguments extends unknown[]>(listeners: Iterable<(...args: Arguments) => void>, ...args: Arguments) {
  for (const listener of [...listeners]) callSafely(() => listener(...args))
}
