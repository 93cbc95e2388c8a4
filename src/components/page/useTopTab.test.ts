/*
 * Replays taps on a tab with fake timers and checks when `goToTop` runs. The mocked page stores
 * the hooks that `useTopTab` registers, so a test fires them itself and then moves the clock past
 * the 300 ms in which a second tap can follow.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useTopTab } from './useTopTab'

const page = vi.hoisted(() => ({ tap: () => {}, hide: () => {} }))
vi.mock('@/platform/pages', () => ({
  tabBar: { setItem: () => undefined },
  usePage: () => ({
    onTabTap: (hook: () => void) => (page.tap = hook),
    onHide: (hook: () => void) => (page.hide = hook),
    onUnload: () => undefined,
  }),
}))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

// After 100 ms the second tap cancels the waiting single tap, so only `true` is heard; after 400
// ms each tap has already acted alone. A `top` of exactly 200 doesn't count as scrolled far.
test.each<[what: string, top: number, pauses: number[], heard: boolean[]]>([
  ['one tap', 250, [400], [false]],
  ['two quick taps', 250, [100, 400], [true]],
  ['two slow taps', 250, [400, 400], [false, false]],
  ['a tap near the top', 200, [400], []],
])('%s', (_, top, pauses, expected) => {
  const heard: boolean[] = []
  useTopTab(0, (isDouble) => heard.push(isDouble))(top)
  for (const pause of pauses) {
    page.tap()
    vi.advanceTimersByTime(pause)
  }
  expect(heard).toEqual(expected)
})

test("the tap that returns to the page doesn't scroll the list", () => {
  const goToTop = vi.fn()
  useTopTab(0, goToTop)(250)
  page.hide()
  page.tap()
  vi.advanceTimersByTime(400)
  expect(goToTop).not.toHaveBeenCalled()
  // The ignored tap marked the page as arrived when its timer ran, so this one scrolls.
  page.tap()
  vi.advanceTimersByTime(400)
  expect(goToTop).toHaveBeenCalledOnce()
})
