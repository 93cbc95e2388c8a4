import { tellAll } from './listeners'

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
  for (const name of ['touchmove', 'touchend', 'touchcancel'])
    touched.addEventListener(name, tell, { passive: true, signal: following.signal })
}

// What changes by itself waits for the finger, and rests once nobody looks.

let fingers = 0
let lifted = Number.NEGATIVE_INFINITY

function countFingers(event: Event) {
  fingers = (event as TouchEvent).touches.length
  if (fingers === 0) lifted = performance.now()
}

/** Resolves once no finger lies on the screen, and the tap of the last one has arrived. */
export async function whenUntouched() {
  while (fingers > 0 || performance.now() - lifted < 50) await new Promise((resolve) => setTimeout(resolve, 50))
}

/** Ms after which nobody is thought to look any more. */
export const idleAfterMs = 120_000
let used = 0
const wakers = new Set<() => void>()

/** Ms since the user did anything. */
export const idleMs = () => performance.now() - used

/** Tells when the user is back after `patience`. */
export function onWake(woken: () => void): () => void {
  wakers.add(woken)
  return () => void wakers.delete(woken)
}

const tapped = new Set<() => void>()

/** Tells of each tap, wherever it lands. */
export function onTap(listener: () => void): () => void {
  tapped.add(listener)
  return () => void tapped.delete(listener)
}

function noteUse() {
  const wasResting = idleMs() > idleAfterMs
  used = performance.now()
  if (wasResting) tellAll(wakers)
}

/** Whoever hears a finger come down hears it move and leave, whatever becomes of the element beneath it. */
export function followTouches() {
  const early = { capture: true, passive: true }
  window.addEventListener('touchstart', followTouch, early)
  for (const name of ['touchstart', 'touchend', 'touchcancel']) window.addEventListener(name, countFingers, early)
  for (const name of ['pointerdown', 'keydown', 'wheel']) window.addEventListener(name, noteUse, early)
  window.addEventListener('click', () => tellAll(tapped), early)
}
