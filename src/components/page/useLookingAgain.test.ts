/*
 * Checks on a fake clock that `useLookingAgain` repeats its call every five seconds, rests after a
 * false, and resumes when the page is back.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useLookingAgain } from './useLookingAgain'

const page = vi.hoisted(() => ({ onTop: { value: true } }))
vi.mock('@/platform/pages', () => ({ usePage: () => page }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('it looks while the page is seen, and after a failure not before the page is back', async () => {
  page.onTop = ref(true)
  // Only false stops it, not undefined: calls come at 5, 10 and 15 s, then none up to 60 s.
  const outcomes: unknown[] = [true, undefined, false, true]
  const look = vi.fn(async () => outcomes.shift())
  const scope = effectScope()
  scope.run(() => useLookingAgain(() => true, look))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(look).toHaveBeenCalledTimes(3)

  page.onTop.value = false
  // Without this flush the watcher would miss that the page was away, and nothing would restart.
  await nextTick()
  page.onTop.value = true
  await vi.advanceTimersByTimeAsync(6000)
  expect(look).toHaveBeenCalledTimes(4)

  scope.stop()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(look).toHaveBeenCalledTimes(4)
})
