import { onScopeDispose } from 'vue'
import { globalData } from '@/utils/globalData'

const holdMs = 450
/** A finger that moves further than this many px scrolls. */
const maxMovement = 8

/** Listeners for a long press. The click that follows it is suppressed. */
export function useLongPress(onLongPress: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let start = { x: 0, y: 0 }
  let hasFired = false
  const stop = () => clearTimeout(timer)
  onScopeDispose(stop)

  function run() {
    // While the list scrolls, the press is not meant for this element.
    if (!globalData.msgListScroll.end) return
    hasFired = true
    onLongPress()
  }

  return {
    pointerdown(event: PointerEvent) {
      hasFired = false
      start = { x: event.clientX, y: event.clientY }
      stop()
      if (event.button === 0) timer = setTimeout(run, holdMs)
    },
    pointermove: (event: PointerEvent) => Math.hypot(event.clientX - start.x, event.clientY - start.y) > maxMovement && stop(),
    pointerup: stop,
    pointercancel: stop,
    // After the touched content was re-rendered, this may be the only event that reports the end of the touch.
    touchendPassive: stop,
    contextmenu(event: Event) {
      event.preventDefault()
      stop()
      if (!hasFired) run()
    },
    clickCapture(event: Event) {
      if (!hasFired) return
      hasFired = false
      event.stopPropagation()
      event.preventDefault()
    },
  }
}
