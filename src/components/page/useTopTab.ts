import { tabBar, usePage } from '@/platform/pages'

/** Two taps within this time are one double tap, in ms. */
const doubleTap = 300
/** From here on the way back is worth a button, in px. */
const far = 200

/**
 * Scrolled down, the page's own item of the tab bar leads back to the top. Returns what to call on every scroll.
 * `goToTop` hears whether it was a double tap.
 */
export function useTopTab(index: number, goToTop: (isDouble: boolean) => void): (top: number) => void {
  const page = usePage()
  let isFar = false
  /** The tap that brings the user back to this page only does that. */
  let armed = false
  let lastTap = Number.NEGATIVE_INFINITY
  let waiting: ReturnType<typeof setTimeout> | undefined

  function act(isDouble: boolean, wasArmed: boolean) {
    armed = true
    if (wasArmed && isFar) goToTop(isDouble)
  }

  page.onTabTap(() => {
    const now = performance.now()
    const isDouble = now - lastTap < doubleTap
    lastTap = now
    clearTimeout(waiting)
    if (isDouble) act(true, armed)
    else waiting = setTimeout(act, doubleTap, false, armed)
  })
  page.onHide(() => {
    armed = false
    clearTimeout(waiting)
  })
  page.onUnload(() => {
    clearTimeout(waiting)
    tabBar.setItem(index, { selectedIcon: undefined })
  })

  return (top) => {
    armed = true
    if (top > far === isFar) return
    isFar = top > far
    tabBar.setItem(index, { selectedIcon: isFar ? 'top' : undefined })
  }
}
