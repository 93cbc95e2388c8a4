const focusableElements = 'a[href], button:enabled, input:enabled, select:enabled, textarea:enabled, [tabindex="0"]'

/** Keydown handler of dialogs: keeps the Tab key within the dialog. */
export function keepFocus(event: KeyboardEvent) {
  const dialog = event.currentTarget
  if (event.key !== 'Tab' || !(dialog instanceof HTMLElement)) return
  const controls = [...dialog.querySelectorAll<HTMLElement>(focusableElements)].filter((control) => control.getClientRects().length > 0)
  const [from, to] = event.shiftKey ? [controls[0], controls.at(-1)] : [controls.at(-1), controls[0]]
  if (from && document.activeElement !== from && document.activeElement !== dialog) return
  event.preventDefault()
  to?.focus()
}

/**
 * Moves the focus into an opened dialog, to its `autofocus` field if there is one. Returns a function that restores
 * the previous focus.
 */
export function takeFocus(dialog: HTMLElement): () => void {
  const before = document.activeElement
  const target = dialog.querySelector<HTMLElement>('[autofocus]') ?? dialog
  target.focus({ preventScroll: true })
  return () => {
    // Focusing a text field would open the keyboard again.
    if (before instanceof HTMLElement && !before.matches('input, textarea')) before.focus({ preventScroll: true })
  }
}

/**
 * Scrolls the focused field into view. Call after the layout has made room for the keyboard: the browser's own
 * scrolling comes too early.
 */
export const revealFocus = (within: HTMLElement | null) => within?.querySelector(':focus')?.scrollIntoView({ block: 'nearest' })

/** Browsers without support for `inert` get the attribute value "false", also on the top page. */
const covered = '[inert]:not([inert=false])'

/** True when nothing has the focus, or only an element of a covered page. */
const isFocusFree = () =>
  !document.activeElement || document.activeElement === document.body || document.activeElement.closest(covered) !== null

/**
 * Moves the focus to a page, so that a screen reader announces its heading, or continues at `lastFocused` when the user
 * returns. Does nothing when another element already has the focus.
 */
export function focusPage(page: HTMLElement, lastFocused?: Element) {
  if (!isFocusFree()) return
  const isBack = lastFocused instanceof HTMLElement && page.contains(lastFocused) && !lastFocused.matches('input, textarea')
  const target = isBack ? lastFocused : (page.querySelector<HTMLElement>('h1') ?? page.querySelector<HTMLElement>('h2, [role=dialog]'))
  if (!target) return
  if (!isBack) {
    target.tabIndex = -1
    // The heading is not a control, so it gets no outline.
    target.style.outline = 'none'
  }
  target.focus({ preventScroll: true })
}
