import { shallowRef } from 'vue'

interface Debounced<Arguments extends unknown[]> {
  (...args: Arguments): void
  /** Drops the pending call. */
  cancel(): void
  /** Runs the pending call now. For saves that must not be lost when a page hides. */
  flush(): void
}

/** Delays `call` until the returned function hasn't been called for `wait` ms. Uses the newest arguments. */
export function createDebounce<Arguments extends unknown[]>(call: (...args: Arguments) => void, wait: number): Debounced<Arguments> {
  let timer: ReturnType<typeof setTimeout> | undefined
  let pendingArgs: Arguments | undefined
  const cancel = () => {
    clearTimeout(timer)
    pendingArgs = undefined
  }
  const flush = () => {
    const args = pendingArgs
    cancel()
    if (args) call(...args)
  }
  const debounced = (...args: Arguments) => {
    clearTimeout(timer)
    pendingArgs = args
    timer = setTimeout(flush, wait)
  }
  return Object.assign(debounced, { cancel, flush })
}

/** Runs `call` at once, then ignores further calls for `wait` ms. */
export function createThrottle<Arguments extends unknown[]>(call: (...args: Arguments) => void, wait: number) {
  let last = Number.NEGATIVE_INFINITY
  const throttled = (...args: Arguments) => {
    const now = performance.now()
    if (now - last < wait) return
    last = now
    call(...args)
  }
  return Object.assign(throttled, { cancel: () => void (last = Number.NEGATIVE_INFINITY) })
}

/** Runs one call at a time and ignores others meanwhile. Use `createMoneyAction` to move money or cards. */
export function createSingleFlight<Arguments extends unknown[], Result>(
  call: (...args: Arguments) => Promise<Result>,
): ((...args: Arguments) => Promise<Result | undefined>) & { readonly busy: boolean } {
  const busy = shallowRef(false)
  const single = async (...args: Arguments) => {
    if (busy.value) return undefined
    busy.value = true
    try {
      return await call(...args)
    } finally {
      busy.value = false
    }
  }
  return Object.defineProperty(single, 'busy', { get: () => busy.value }) as typeof single & { readonly busy: boolean }
}

export const sleep = (ms: number) => new Promise<void>((resolve) => void setTimeout(resolve, ms))

/** Repeats `act` until `isDone` returns true, at most `attempts` times. Errors of `act` are logged. `interval` in ms. */
export async function pollUntil(
  isDone: () => boolean,
  act: () => unknown,
  finish: (outcome: 'SUCCESS' | 'MAX_ATTEMPTS') => void,
  interval = 1000,
  attempts = 5,
): Promise<void> {
  for (let attempt = 1; ; attempt++) {
    try {
      await act()
    } catch (error) {
      console.error('An attempt failed:', error)
    }
    if (isDone()) return finish('SUCCESS')
    if (attempt >= attempts) return finish('MAX_ATTEMPTS')
    await sleep(interval)
  }
}
