import type { Directive } from 'vue'

// Ignores taps that hit something new under the finger. Without this, the second tap of a double tap could land on a
// payment button that has just appeared.

/** For this many ms after a change, all taps are ignored: nobody can have seen the change yet. */
const ignoreAllMs = 300
/** For this many ms, taps within `nearbyPx` of the last one are ignored as repeated taps. */
const ignoreNearbyMs = 700
const nearbyPx = 48
/** For this many ms after a part of the page has changed, taps on that part are ignored. */
const ignoreElementMs = 600

const nowhere = { x: Number.NaN, y: Number.NaN }
/** Position of the last touch. */
let lastTouchPoint = nowhere
/** Time of the last change on the screen, and the position of the last touch before it. */
let lastChange = { ...nowhere, since: Number.NEGATIVE_INFINITY }

export const lastTouch = () => lastTouchPoint

/** Ignores taps for a moment. Call whenever something opens or closes on the screen. */
export function holdTaps() {
  lastChange = { ...lastTouchPoint, since: performance.now() }
  // Counts from the next frame, when the change becomes visible.
  requestAnimationFrame(() => (lastChange.since = performance.now()))
}

const changeTimes = new WeakMap<EventTarget, number>()

/** Like `holdTaps`, but only for one element. */
export function holdTapsOf(element: HTMLElement) {
  changeTimes.set(element, performance.now())
  // Test automation waits while an element is disabled. Otherwise it would scroll to find a way to tap, and could swipe to another tab.
  element.ariaDisabled = 'true'
  requestAnimationFrame(() => {
    const since = performance.now()
    changeTimes.set(element, since)
    setTimeout(() => changeTimes.get(element) === since && element.removeAttribute('aria-disabled'), ignoreElementMs)
  })
}

/**
 * For elements that appear or change their meaning while the user is tapping: a bar, a button with a new action, an
 * amount to confirm. `v-hold-taps="meaning"` ignores taps on the element for a moment whenever the value changes. The
 * value must be a primitive.
 */
export const vHoldTaps: Directive<HTMLElement, string | number | boolean | undefined> = {
  mounted: holdTapsOf,
  updated: (element, { value, oldValue }) => void (value !== oldValue && holdTapsOf(element)),
}

/** Forgets the last touch, so that repeated taps on the back arrow close page after page. */
export function forgetLastTouch() {
  lastTouchPoint = nowhere
}

/** Time of the touch itself, because a busy phone delivers events late. Some browsers use another clock for `timeStamp`. */
function touchTime({ timeStamp }: Event) {
  const now = performance.now()
  return Math.abs(now - timeStamp) < 3000 ? timeStamp : now
}

function isIgnoredAt(x: number, y: number, parts: EventTarget[], time: number) {
  if (parts.some((part) => time - (changeTimes.get(part) ?? Number.NEGATIVE_INFINITY) < ignoreElementMs)) return true
  const age = time - lastChange.since
  return age < ignoreAllMs || (age < ignoreNearbyMs && Math.hypot(x - lastChange.x, y - lastChange.y) < nearbyPx)
}

const isIgnored = (event: MouseEvent) => isIgnoredAt(event.clientX, event.clientY, event.composedPath(), touchTime(event))

/** True while taps on the element are ignored. For walks, which wait until it is false. */
export function holdsTapOn(element: Element): boolean {
  const { x, y, width, height } = element.getBoundingClientRect()
  const parts: Element[] = []
  for (let part: Element | null = element; part; part = part.parentElement) parts.push(part)
  return isIgnoredAt(x + width / 2, y + height / 2, parts, performance.now())
}

function onPointerDown(event: PointerEvent) {
  lastTouchPoint = { x: event.clientX, y: event.clientY }
  if (!isIgnored(event)) return
  // Makes the hit test of test automation fail, so that it taps again later. Reset at once, because scrolling needs pointer events.
  document.documentElement.style.pointerEvents = 'none'
  setTimeout(restorePointerEvents)
}

const restorePointerEvents = () => document.documentElement.style.removeProperty('pointer-events')

function blockIgnoredTap(event: MouseEvent) {
  // Clicks by keyboard have `detail` 0 and no position.
  if (event.detail === 0 || !isIgnored(event)) return
  event.preventDefault()
  event.stopPropagation()
}

if (typeof window !== 'undefined') {
  window.addEventListener('pointerdown', onPointerDown, { capture: true })
  window.addEventListener('pointerdown', restorePointerEvents)
  // Preventing the default of "mousedown" keeps the focus, and so the keyboard, where it is.
  for (const name of ['mousedown', 'click'] as const) window.addEventListener(name, blockIgnoredTap, { capture: true })
}
