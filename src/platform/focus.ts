const stops = 'a[href], button:enabled, input:enabled, select:enabled, textarea:enabled, [tabindex="0"]'

/** For the `keydown` of a dialog: Tab stays among its own controls. */
export function keepFocus(event: KeyboardEvent) {
  const dialog = event.currentTarget
  if (event.key !== 'Tab' || !(dialog instanceof HTMLElement)) return
  const controls = [...dialog.querySelectorAll<HTMLElement>(stops)].filter((control) => control.getClientRects().length > 0)
  const [from, to] = event.shiftKey ? [controls[0], controls.at(-1)] : [controls.at(-1), controls[0]]
  if (from && document.activeElement !== from && document.activeElement !== dialog) return
  event.preventDefault()
  to?.focus()
}

/** The focus goes into a dialog that opens, to its field marked `autofocus` if it has one. Returns what gives it back. */
export function takeFocus(dialog: HTMLElement): () => void {
  const before = document.activeElement
  const target = dialog.querySelector<HTMLElement>('[autofocus]') ?? dialog
  target.focus({ preventScroll: true })
  return () => {
    // A text field would bring the keyboard back up.
    if (before instanceof HTMLElement && !before.matches('input, textarea')) before.focus({ preventScroll: true })
  }
}

/** Once there is room beside the keyboard: the browser looks for the field before that, and takes the keyboard for free room. */
export const revealFocus = (within: HTMLElement | null) => within?.querySelector(':focus')?.scrollIntoView({ block: 'nearest' })

/** Browsers that don't know `inert` get "false" written into it, on the page in front too. */
const covered = '[inert]:not([inert=false])'

/** Nobody has it, or only what lies beneath another page. */
const isFocusFree = () =>
  !document.activeElement || document.activeElement === document.body || document.activeElement.closest(covered) !== null

/**
 * A screen reader follows the focus: it says the name of a page that opens, and goes on where the user left one.
 * Whoever has taken the focus already keeps it.
 */
export function focusPage(page: HTMLElement, left?: Element) {
  if (!isFocusFree()) return
  const isBack = left instanceof HTMLElement && page.contains(left) && !left.matches('input, textarea')
  const target = isBack ? left : (page.querySelector<HTMLElement>('h1') ?? page.querySelector<HTMLElement>('h2, [role=dialog]'))
  if (!target) return
  if (!isBack) {
    target.tabIndex = -1
    // There is nothing to press.
    target.style.outline = 'none'
  }
  target.focus({ preventScroll: true })
}
