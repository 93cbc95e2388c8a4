/** A text position within an editable element. */
export interface Caret {
  node: Node
  offset: number
}

/** The caret within `field`, or nothing when the selection is elsewhere. */
export function caretIn(field: HTMLElement): Caret | undefined {
  const { focusNode: node, focusOffset: offset } = document.getSelection() ?? {}
  return node && field.contains(node) ? { node, offset: offset ?? 0 } : undefined
}

export const endOf = (field: HTMLElement): Caret => ({ node: field, offset: field.childNodes.length })

export const placeCaret = ({ node, offset }: Caret) => document.getSelection()?.collapse(node, offset)

export const selectedText = () => document.getSelection()?.toString() ?? ''

/** Replaces the selection and puts the caret after the inserted markup. Appends when the selection is outside of `field`. */
export function insertMarkup(field: HTMLElement, markup: string) {
  const selection = document.getSelection()
  const range = selection?.rangeCount && caretIn(field) ? selection.getRangeAt(0) : undefined
  const holder = document.createElement('template')
  holder.innerHTML = markup
  const last = holder.content.lastChild
  if (!range) return field.append(holder.content)
  range.deleteContents()
  range.insertNode(holder.content)
  if (last) range.setStartAfter(last)
  range.collapse(true)
  selection?.removeAllRanges()
  selection?.addRange(range)
}
