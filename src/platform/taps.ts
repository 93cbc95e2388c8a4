import type { Directive } from 'vue'

// A finger that taps twice means what it saw at first, not what opened beneath it meanwhile: there might be a payment in its place.

/** Ms after a change in which nobody can have seen it, wherever they tap. */
const unseen = 300
/** Ms in which a further tap still belongs to the last one, and how far from it, in px. */
const repeated = 700
const reach = 48
/** Ms for which a part of the page takes no tap after it has changed: a finger that was on its way can't be called back sooner. */
const understood = 600

const nowhere = { x: Number.NaN, y: Number.NaN }
/** Where a finger last came down. */
let finger = nowhere
/** Where it was when something else came to lie under it, and since when. */
let held = { ...nowhere, since: Number.NEGATIVE_INFINITY }

export const lastTouch = () => finger

/** For all that opens under fingers, or closes and bares what lies beneath. */
export function holdTaps() {
  held = { ...finger, since: performance.now() }
  // It is seen only after the next frame, which may take its time on a slow phone.
  requestAnimationFrame(() => (held.since = performance.now()))
}

const changed = new WeakMap<EventTarget, number>()

/** The same for a single part of the page. */
export function holdTapsOf(element: HTMLElement) {
  changed.set(element, performance.now())
  // Programs that lead the browser wait for the end of it. They would scroll in search of a way around, and move to another tab.
  element.ariaDisabled = 'true'
  requestAnimationFrame(() => {
    const since = performance.now()
    changed.set(element, since)
    setTimeout(() => changed.get(element) === since && element.removeAttribute('aria-disabled'), understood)
  })
}

/**
 * For what appears, or changes its meaning, while the user is at work: a bar, a button that becomes another one, an
 * amount to agree to. `v-hold-taps="meaning"` takes no tap that was meant for what stood there before, and leaves the
 * rest of the page alone. The meaning is a plain value.
 */
export const vHoldTaps: Directive<HTMLElement, string | number | boolean | undefined> = {
  mounted: holdTapsOf,
  updated: (element, { value, oldValue }) => void (value !== oldValue && holdTapsOf(element)),
}

/** The user asks for the same again: the way back may be tapped step by step. */
export function releaseFinger() {
  finger = nowhere
}

/** When the finger came down: a busy phone hears of it late. Some give a time of another clock. */
function touchTime({ timeStamp }: Event) {
  const now = performance.now()
  return Math.abs(now - timeStamp) < 3000 ? timeStamp : now
}

function isHeldAt(x: number, y: number, parts: EventTarget[], time: number) {
  if (parts.some((part) => time - (changed.get(part) ?? Number.NEGATIVE_INFINITY) < understood)) return true
  const age = time - held.since
  return age < unseen || (age < repeated && Math.hypot(x - held.x, y - held.y) < reach)
}

const isHeld = (event: MouseEvent) => isHeldAt(event.clientX, event.clientY, event.composedPath(), touchTime(event))

/** For walks, which tap what they have seen. */
export function holdsTapOn(element: Element): boolean {
  const { x, y, width, height } = element.getBoundingClientRect()
  const parts: Element[] = []
  for (let part: Element | null = element; part; part = part.parentElement) parts.push(part)
  return isHeldAt(x + width / 2, y + height / 2, parts, performance.now())
}

function judgeTouch(event: PointerEvent) {
  finger = { x: event.clientX, y: event.clientY }
  if (!isHeld(event)) return
  // A program that leads the browser now finds nothing to tap here, and tries again. For the finger's scrolling it comes back at once.
  document.documentElement.style.pointerEvents = 'none'
  setTimeout(bareAgain)
}

const bareAgain = () => document.documentElement.style.removeProperty('pointer-events')

function judgeTap(event: MouseEvent) {
  // A keyboard's click has no place.
  if (event.detail === 0 || !isHeld(event)) return
  event.preventDefault()
  event.stopPropagation()
}

if (typeof window !== 'undefined') {
  window.addEventListener('pointerdown', judgeTouch, { capture: true })
  window.addEventListener('pointerdown', bareAgain)
  // Without its default, "mousedown" leaves the focus, and so the keyboard, where they are.
  for (const name of ['mousedown', 'click'] as const) window.addEventListener(name, judgeTap, { capture: true })
}
