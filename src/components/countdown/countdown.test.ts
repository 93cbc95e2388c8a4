/*
 * Tests the formatter with plain numbers and the mounted component with fake timers. `show` passes
 * reactive props, so a test can change one, await `nextTick` and then advance the clock.
 */
import { createApp, h, nextTick, reactive } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { formatCountdown, type CountdownLook } from './countdown'
import UniCountdown from './UniCountdown.vue'

const hour = 3600
const day = 24 * hour

test.each<[number, string, CountdownLook?]>([
  [2 * day + 3 * hour + 59, '02d03h'],
  [day, '01d'],
  [day - 1, '23h59m'],
  [5 * hour + 9, '05h09s'],
  [hour, '01h00s'],
  [hour - 1, '59m59s'],
  [9, '09s'],
  [-5, '00s'],
  [2 * day + 7 * 60, '48h07m', { showDay: false }],
  [5 * hour + 7 * 60, '5:7', { showColon: true, zeroPad: false }],
])('%i seconds are shown as %s', (seconds, text, look) => {
  expect(formatCountdown(seconds, look)).toBe(text)
})

// Starts 300 ms after a full second, so the first tick is due after 700 ms. This is why the text
// below still holds at 699 ms and changes one millisecond later.
beforeEach(() => void vi.useFakeTimers({ now: 1_000_000_000_300 }))
afterEach(() => vi.useRealTimers())

function show(given: Record<string, unknown>) {
  const props = reactive(given)
  const timeup = vi.fn()
  const host = document.createElement('div')
  const app = createApp(() => h(UniCountdown, { ...props, onTimeup: timeup }))
  app.mount(host)
  return { props, timeup, text: () => host.textContent, close: () => app.unmount() }
}

test('a countdown changes on the full second, ends once, and resumes with the actual time left', async () => {
  const { props, timeup, text, close } = show({ timestamp: 1_000_000_003 })
  expect(text()).toBe('03s')
  vi.advanceTimersByTime(699)
  expect(text()).toBe('03s')
  vi.advanceTimersByTime(1)
  expect(text()).toBe('02s')
  props.start = false
  await nextTick()
  vi.advanceTimersByTime(1000)
  expect(text()).toBe('02s')
  props.start = true
  await nextTick()
  expect(text()).toBe('01s')
  vi.advanceTimersByTime(60_000)
  expect(text()).toBe('00s')
  expect(timeup).toHaveBeenCalledOnce()
  close()
  // Stopping a tick doesn't cancel the pending timeout; it lapses at the next run without ticks.
  // Zero timers here therefore mean that the countdown had removed its tick when it ended, before
  // `close`.
  expect(vi.getTimerCount()).toBe(0)
})

test('a duration counts down from its start, and from its first change', async () => {
  const { props, timeup, text, close } = show({ minute: 1 })
  vi.advanceTimersByTime(10_000)
  expect(text()).toBe('50s')
  // The first change restarts the duration at 120 seconds, so 115 remain after five. The later
  // change to 9 has no effect: the countdown still ends after those 115 seconds.
  props.minute = 2
  await nextTick()
  vi.advanceTimersByTime(5000)
  expect(text()).toBe('01m55s')
  props.minute = 9
  await nextTick()
  vi.advanceTimersByTime(115_000)
  expect(text()).toBe('00s')
  expect(timeup).toHaveBeenCalledOnce()
  close()
})
