import { tabBar, usePage } from '@/platform/pages'

/** Longest time between the taps of a double tap, in ms. */
const doubleTapMs = 300
/** Scrolled further than this, in px, the tab bar offers the way to the top. */
const minScrollTop = 200

/**
 * Calls `goToTop` when the user taps the tab of the page that is already open. `isDouble` is true for a double tap. Returns a
 * function that the page must call on every scroll.
 */
export function useTopTab(index: number, goToTop: (isDouble: boolean) => void): (top: number) => void {
  const page = usePage()
  let isFar = false
  /** False until the user has returned to this page: the tap that opens its tab must not scroll. */
  let isArrived = false
  let lastTap = Number.NEGATIVE_INFINITY
  let waiting: ReturnType<typeof setTimeout> | undefined

  function act(isDouble: boolean, wasArrived: boolean) {
    isArrived = true
    if (wasArrived && isFar) goToTop(isDouble)
  }

  page.onTabTap(() => {
    const now = performance.now()
    const isDouble = now - lastTap < doubleTapMs
    lastTap = now
    clearTimeout(waiting)
    if (isDouble) act(true, isArrived)
    else waiting = setTimeout(act, doubleTapMs, false, isArrived)
  })
  page.onHide(() => {
    isArrived = false
    clearTimeout(waiting)
  })
  page.onUnload(() => {
    clearTimeout(waiting)
    tabBar.setItem(index, { selectedIcon: undefined })
  })

  return (top) => {
    isArrived = true
    if (top > minScrollTop === isFar) return
    isFar = top > minScrollTop
    tabBar.setItem(index, { selectedIcon: isFar ? 'top' : undefined })
  }
}
