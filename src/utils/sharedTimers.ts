// One timer and one flag for the whole app: unrelated callers cancel and block each other. The linter keeps them from
// pages and what serves them; `createDebounce` and `createThrottle` make one for each use.

let sharedTimer: ReturnType<typeof setTimeout> | undefined

export function debounce<First, Second>(call: (first?: First, second?: Second) => void, first?: First, second?: Second, wait = 500): void {
  clearTimeout(sharedTimer)
  sharedTimer = setTimeout(() => call(first, second), wait)
}

let isBusy = false

export function throttle(call: () => void, wait = 500, isLeading = true): void {
  if (isBusy) return
  isBusy = true
  setTimeout(() => {
    isBusy = false
    if (!isLeading) call()
  }, wait)
  if (isLeading) call()
}
