/*
 * Drives the timing helpers with fake timers, so that delays pass only when a test advances the
 * clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createDebounce, createSingleFlight, createThrottle, pollUntil } from './timing'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a debounced call runs once: after its delay, or when flushed', () => {
  const saved: string[] = []
  const save = createDebounce((text: string) => saved.push(text), 500)
  const other = createDebounce((text: string) => saved.push(text), 500)
  // The two debouncers must not disturb each other. "b" replaces "a" and is saved by the first
  // flush, the second flush finds nothing pending, "other" follows after 500 ms, and "c" is
  // cancelled.
  save('a')
  other('other')
  save('b')
  save.flush()
  save.flush()
  vi.advanceTimersByTime(500)
  save('c')
  save.cancel()
  vi.advanceTimersByTime(500)
  expect(saved).toEqual(['b', 'other'])
})

test('a throttle takes the first of several quick taps', () => {
  const tap = vi.fn()
  const press = createThrottle(tap, 800)
  // The waits add up, so the presses come at 0, 799 and 800 ms; the last is exactly 800 ms after
  // the first and passes.
  for (const wait of [0, 799, 1]) {
    vi.advanceTimersByTime(wait)
    press(wait)
  }
  expect(tap.mock.calls).toEqual([[0], [1]])
})

test('a second payment is ignored while the first runs, and allowed after it failed', async () => {
  const pay = vi.fn(() => Promise.reject(new Error('offline')))
  const payOnce = createSingleFlight(pay)
  // Left without `await` so that the call is still running when the next one arrives.
  const first = payOnce()
  expect(payOnce.busy).toBe(true)
  expect(await payOnce()).toBeUndefined()
  await expect(first).rejects.toThrow('offline')
  await expect(payOnce()).rejects.toThrow('offline')
  expect(pay).toHaveBeenCalledTimes(2)
})

test.each([
  [1, 'SUCCESS', 1],
  [9, 'MAX_ATTEMPTS', 5],
])('polling for a state that is reached at attempt %d ends with %s', async (comesWith, outcome, attempts) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  let attempt = 0
  const finish = vi.fn()
  const polling = pollUntil(
    () => attempt >= comesWith,
    () => Promise.reject(new Error(`${(attempt += 1)}`)),
    finish,
  )
  // Polling sleeps between attempts, so the clock must run before `polling` is awaited, or the
  // test would hang.
  await vi.runAllTimersAsync()
  await polling
  expect(finish).toHaveBeenCalledExactlyOnceWith(outcome)
  expect(attempt).toBe(attempts)
})
