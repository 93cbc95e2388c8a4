/*
 * Counts the requests of `useAutoRefresh` on a fake clock. `follow` starts it in an effect scope
 * with a scripted list of results, and `after` triggers an event and counts the calls in the
 * seconds that follow. Time runs on between calls of `after`, so each expected count depends on
 * the ones before it.
 */
import { effectScope, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/events'
import { installInputListeners } from '@/platform/userInput'
import { useAutoRefresh, type RefreshResult } from './useAutoRefresh'

/**
 * Hoisted along with `vi.mock`, before the imports are ready, so it holds a plain object until
 * `beforeEach` puts in a real ref.
 */
const page = vi.hoisted(() => ({ onTop: { value: true } }))
vi.mock('@/platform/pages', () => ({ usePage: () => page }))

installInputListeners()
let scope = effectScope()
beforeEach(() => {
  vi.useFakeTimers()
  // Polling pauses grow with the time since the last input, so each test begins with a touch.
  touch()
  page.onTop = ref(true)
  scope = effectScope()
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

function follow(outcomes: RefreshResult[] = []) {
  const refresh = vi.fn(async () => outcomes.shift() ?? true)
  const isLive = ref(true)
  scope.run(() => useAutoRefresh(refresh, { pollWhile: () => isLive.value }))
  /** Number of requests in the seconds after an event. */
  const after = async (seconds: number, happens = () => {}) => {
    refresh.mockClear()
    happens()
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    return refresh.mock.calls.length
  }
  return { isLive, after }
}

const hearNews = () => emit('news', {} as never)
const touch = () => void window.dispatchEvent(new Event('pointerdown'))
const tap = () => (touch(), void window.dispatchEvent(new Event('click')))

test('polls while its page is visible: slower while nothing changes, faster after a change, a tap or a platform message', async () => {
  const { isLive, after } = follow([true, 'changed'])
  // Polls come at 5, 10, 15, 20 and 25 s. The change at 10 s restarts the count of unchanged
  // responses, and the third one at 25 s doubles the pause: next are 35 and 50 s.
  expect([await after(25), await after(30)]).toEqual([5, 2])
  expect(await after(15, tap)).toBe(3)
  await after(40)
  expect(await after(11, hearNews)).toBe(3)
  page.onTop.value = false
  expect(await after(600, hearNews)).toBe(0)
  expect(await after(1, () => (page.onTop.value = true))).toBe(1)

  isLive.value = false
  await nextTick()
  expect(await after(60, hearNews)).toBe(0)
  scope.stop()
  expect(await after(60)).toBe(0)
})

test('retries failures at growing intervals, and at once when the network is back', async () => {
  const { after } = follow(Array<boolean>(20).fill(false))
  // Requests go out at 5, 10, 20, 35 and 50 s: the pause doubles from 5 s and is capped at 15 s.
  expect(await after(60)).toBe(5)
  expect(await after(1, () => window.dispatchEvent(new Event('online')))).toBe(1)
})

test('polls rarely while the user is away, and at once when they are back', async () => {
  const { after } = follow()
  await after(120)
  // Without input the pause grows along with the idle time, so the polls get ever rarer.
  expect(await after(3600)).toBeLessThan(10)
  expect(await after(1, touch)).toBe(1)
})
