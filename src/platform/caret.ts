/** A place in an element that is written in. */
export interface Caret {
  node: Node
  offset: number
}

/** Where the selection ends; nothing while it is elsewhere. */
export function caretIn(field: HTMLElement): Caret | undefined {
  const { focusNode: node, focusOffset: offset } = document.getSelection() ?? {}
  return node && field.contains(node) ? { node, offset: offset ?? 0 } : undefined
}

export const endOf = (field: HTMLElement): Caret => ({ node: field, offset: field.childNodes.length })

export const placeCaret = ({ node, offset }: Caret) => document.getSelection()?.collapse(node, offset)

export const selectedText = () => document.getSelection()?.toString() ?? ''

/** In place of what is selected. The caret then stands behind it. */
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
