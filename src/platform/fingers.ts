import { tellAll } from './listeners'

// The browser sends all events of a touch to the element where it began. If that element is removed from the page,
// its ancestors no longer receive them: a list would stay pulled down, for example. So these events are forwarded to
// the nearest ancestor that still exists.

const isHere = (place: EventTarget) => place instanceof Node && place.isConnected

function followTouch(down: TouchEvent) {
  const [touched, ...around] = down.composedPath()
  // A second finger on the same element is already followed.
  if (!touched || down.targetTouches.length > down.changedTouches.length) return
  const following = new AbortController()

  function tell(event: Event) {
    const { touches, targetTouches, changedTouches } = event as TouchEvent
    if (targetTouches.length === 0) following.abort()
    if (isHere(touched as EventTarget)) return
    around.find(isHere)?.dispatchEvent(Object.assign(new Event(event.type, { bubbles: true }), { touches, targetTouches, changedTouches }))
  }
  for (const name of ['touchmove', 'touchend', 'touchcancel'])
    touched.addEventListener(name, tell, { passive: true, signal: following.signal })
}

// Automatic updates wait until no finger touches the screen, and pause while the user is away.

let fingers = 0
let lifted = Number.NEGATIVE_INFINITY

function countFingers(event: Event) {
  fingers = (event as TouchEvent).touches.length
  if (fingers === 0) lifted = performance.now()
}

/** Resolves when no finger touches the screen and the click of the last touch has been handled. */
export async function whenUntouched() {
  while (fingers > 0 || performance.now() - lifted < 50) await new Promise((resolve) => setTimeout(resolve, 50))
}

/** After this long without input, the user counts as away. */
export const idleAfterMs = 120_000
let used = 0
const wakers = new Set<() => void>()

/** Ms since the last input. */
export const idleMs = () => performance.now() - used

/** Calls `woken` at the first input after `idleAfterMs` without any. Returns a function that removes the listener. */
export function onWake(woken: () => void): () => void {
  wakers.add(woken)
  return () => void wakers.delete(woken)
}

const tapped = new Set<() => void>()

/** Calls `listener` on every tap in the app. Returns a function that removes the listener. */
export function onTap(listener: () => void): () => void {
  tapped.add(listener)
  return () => void tapped.delete(listener)
}

function noteUse() {
  const wasResting = idleMs() > idleAfterMs
  used = performance.now()
  if (wasResting) tellAll(wakers)
}

/** Installs the listeners of this file. */
export function followTouches() {
  const early = { capture: true, passive: true }
  window.addEventListener('touchstart', followTouch, early)
  for (const name of ['touchstart', 'touchend', 'touchcancel']) window.addEventListener(name, countFingers, early)
  for (const name of ['pointerdown', 'keydown', 'wheel']) window.addEventListener(name, noteUse, early)
  window.addEventListener('click', () => tellAll(tapped), early)
}
