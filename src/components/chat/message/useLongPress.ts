import { onScopeDispose } from 'vue'
import { globalData } from '@/utils/globalData'

const patience = 450
/** A finger that moves further scrolls. In px. */
const reach = 8

/** Listeners for an element that is held down; the tap that ends it is none. */
export function useLongPress(act: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let start = { x: 0, y: 0 }
  let isDone = false
  const stop = () => clearTimeout(timer)
  onScopeDispose(stop)

  function run() {
    // Nobody aims at something that moves.
    if (!globalData.msgListScroll.end) return
    isDone = true
    act()
  }

  return {
    pointerdown(event: PointerEvent) {
      isDone = false
      start = { x: event.clientX, y: event.clientY }
      stop()
      if (event.button === 0) timer = setTimeout(run, patience)
    },
    pointermove: (event: PointerEvent) => Math.hypot(event.clientX - start.x, event.clientY - start.y) > reach && stop(),
    pointerup: stop,
    pointercancel: stop,
    // Where what it touched has been drawn anew, and the rest has moved away, this is all that is heard of it.
    touchendPassive: stop,
    contextmenu(event: Event) {
      event.preventDefault()
      stop()
      if (!isDone) run()
    },
    clickCapture(event: Event) {
      if (!isDone) return
      isDone = false
      event.stopPropagation()
      event.preventDefault()
    },
  }
}
