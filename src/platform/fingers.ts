// A touch belongs to the element that it began on. Once that has left the page, as what stands for loading rows does,
// nothing around it hears the rest: a list would stay pulled down, tabs would wait for a finger that has long gone.

const isHere = (place: EventTarget) => place instanceof Node && place.isConnected

function followTouch(down: TouchEvent) {
  const [touched, ...around] = down.composedPath()
  // Another finger on the same element is heard with the first.
  if (!touched || down.targetTouches.length > down.changedTouches.length) return
  const following = new AbortController()

  function tell(event: Event) {
    const { touches, targetTouches, changedTouches } = event as TouchEvent
    if (targetTouches.length === 0) following.abort()
    if (isHere(touched as EventTarget)) return
    around.find(isHere)?.dispatchEvent(Object.assign(new Event(event.type, { bubbles: true }), { touches, targetTouches, changedTouches }))
  }
  for (const name of ['touchmove', 'touchend', 'touchcancel']) touched.addEventListener(name, tell, { passive: true, signal: following.signal })
}

/** Whoever hears a finger come down hears it move and leave, whatever becomes of the element beneath it. */
export function followTouches() {
  window.addEventListener('touchstart', followTouch, { capture: true, passive: true })
}
