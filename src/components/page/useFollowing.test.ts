/*
 * Runs `useFollowing` in an effect scope on a fake clock and compares how often `look` is called
 * with an expected number. `follow` scripts the answers, and `after` fires an event and counts the
 * calls in the seconds that follow. The clock is not reset between two calls of `after` in one
 * test.
 */
import { effectScope, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/events'
import { followTouches } from '@/platform/fingers'
import { useFollowing } from './useFollowing'

/**
 * `vi.mock` is moved above the imports, so what its factory returns must be hoisted too; `ref`
 * can't be used yet.
 */
const page = vi.hoisted(() => ({ onTop: { value: true } }))
vi.mock('@/platform/pages', () => ({ usePage: () => page }))

followTouches()
let scope = effectScope()
beforeEach(() => {
  vi.useFakeTimers()
  touch()
  // Must be set before `follow` runs, because `useFollowing` takes `onTop` out of the page only
  // once.
  page.onTop = ref(true)
  scope = effectScope()
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

function follow(outcomes: boolean[] = []) {
  // Answers true once the scripted outcomes have run out.
  const look = vi.fn(async () => outcomes.shift() ?? true)
  const isLive = ref(true)
  scope.run(() => useFollowing(look, { live: () => isLive.value }))
  /** How often it looks then. */
  const after = async (seconds: number, happens = () => {}) => {
    look.mockClear()
    happens()
    // The async variant lets promises settle between timers; the next timer is only set after an
    // answer has been awaited.
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    return look.mock.calls.length
  }
  return { look, isLive, after }
}

const hearNews = () => emit('news', {} as never)
const touch = () => void window.dispatchEvent(new Event('pointerdown'))

test('it looks every few seconds while its page is seen, at once when that is back or there is news, and else not', async () => {
  const { isLive, after } = follow()
  expect(await after(30)).toBe(6)
  expect(await after(1, hearNews)).toBe(1)
  page.onTop.value = false
  expect(await after(600, hearNews)).toBe(0)
  expect(await after(1, () => (page.onTop.value = true))).toBe(1)

  isLive.value = false
  // The watcher reacts to the changed ref only in the next flush.
  await nextTick()
  expect(await after(60, hearNews)).toBe(0)
  scope.stop()
  expect(await after(60)).toBe(0)
})

test('a failure never ends it: it waits longer and longer, until the network is back', async () => {
  const { after } = follow(Array<boolean>(20).fill(false))
  expect(await after(60)).toBe(4)
  expect(await after(1, () => window.dispatchEvent(new Event('online')))).toBe(1)
})

test('a phone that lies on a table asks a handful of times in an hour, and at once when somebody takes it up', async () => {
  const { after } = follow()
  expect(await after(120)).toBe(24)
  expect(await after(3600)).toBeLessThan(10)
  expect(await after(1, touch)).toBe(1)
  expect(await after(60)).toBe(12)
})
