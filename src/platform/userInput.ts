import { tellAll } from './listeners'
import { onAppShow } from './system'

// The browser sends all events of a touch to the element where it began. If that element is removed from the page,
// its ancestors no longer receive them: a list would stay pulled down, for example. So these events are forwarded to
// the nearest ancestor that still exists.

const isInDocument = (place: EventTarget) => place instanceof Node && place.isConnected

function followTouch(down: TouchEvent) {
  const [touched, ...around] = down.composedPath()
  // A second finger on the same element is already followed.
  if (!touched || down.targetTouches.length > down.changedTouches.length) return
  const following = new AbortController()

  function forwardEvent(event: Event) {
    const { touches, targetTouches, changedTouches } = event as TouchEvent
    if (targetTouches.length === 0) following.abort()
    if (isInDocument(touched as EventTarget)) return
    around
      .find(isInDocument)
      ?.dispatchEvent(Object.assign(new Event(event.type, { bubbles: true }), { touches, targetTouches, changedTouches }))
  }
  for (const name of ['touchmove', 'touchend', 'touchcancel'])
    touched.addEventListener(name, forwardEvent, { passive: true, signal: following.signal })
}

// Automatic updates wait until no finger touches the screen, and pause while the user is away.

let fingers = 0
let lastLiftAt = Number.NEGATIVE_INFINITY

function countFingers(event: Event) {
  fingers = (event as TouchEvent).touches.length
  if (fingers === 0) lastLiftAt = performance.now()
}

/** Resolves when no finger touches the screen and the click of the last touch has been handled. */
export async function whenUntouched() {
  while (fingers > 0 || performance.now() - lastLiftAt < 50) await new Promise((resolve) => setTimeout(resolve, 50))
}

/** After this long without input, the user counts as away. */
export const idleAfterMs = 120_000
let lastInputAt = 0
const returnListeners = new Set<() => void>()

/** Ms since the last input or the last return to the app. */
export const idleMs = () => performance.now() - lastInputAt

/** Calls `listener` at the first input or return to the app after `idleAfterMs` without any. Returns a function that removes the listener. */
export function onUserReturn(listener: () => void): () => void {
  returnListeners.add(listener)
  return () => void returnListeners.delete(listener)
}

const tapListeners = new Set<() => void>()

/** Calls `listener` on every tap in the app. Returns a function that removes the listener. */
export function onTap(listener: () => void): () => void {
  tapListeners.add(listener)
  return () => void tapListeners.delete(listener)
}

function recordInput() {
  const wasResting = idleMs() > idleAfterMs
  lastInputAt = performance.now()
  if (wasResting) tellAll(returnListeners)
}

/** Installs the listeners of this file. */
export function installInputListeners() {
  const early = { capture: true, passive: true }
  window.addEventListener('touchstart', followTouch, early)
  for (const name of ['touchstart', 'touchend', 'touchcancel']) window.addEventListener(name, countFingers, early)
  for (const name of ['pointerdown', 'keydown', 'wheel']) window.addEventListener(name, recordInput, early)
  window.addEventListener('click', () => tellAll(tapListeners), early)
  onAppShow(recordInput)
}
