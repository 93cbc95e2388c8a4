import { mentionClass } from '@/utils/markup'

// Reads and creates the content of the rich text editor.

/** A string, unless the text has pictures, links or mentions. */
export type RichText = string | { html: string; text: string; aboutUserIds: string[] }

/** Markup as objects, for `createMarkup`. */
export type NodeRecord =
  | { type: 'text'; text: string }
  | { type?: 'node'; name: string; attrs?: Record<string, string | number>; children?: NodeRecord[] }

export const isMention = (node: Node | null): node is HTMLElement => node instanceof HTMLElement && node.classList.contains(mentionClass)

function listTexts(node: Node): string {
  if (node.nodeType === Node.TEXT_NODE) return node.textContent ?? ''
  return node.nodeName === 'BR' ? '\n' : [...node.childNodes].map(listTexts).join('')
}

/** Browsers leave a `<br>` in a field whose text was deleted. */
const isBlank = ({ childNodes: [first, ...others] }: HTMLElement) => !first || (first.nodeName === 'BR' && others.length === 0)

export const plainText = (field: HTMLElement) => (isBlank(field) ? '' : listTexts(field))

/** Moves a text position to the start of its character, so that an emoji's surrogate pair is not cut in half. */
export const characterStart = (text: string, at: number) => (at > 0 && /[\uDC00-\uDFFF]/.test(text[at] ?? '') ? at - 1 : at)

export function readRichText(field: HTMLElement): RichText {
  const text = plainText(field)
  if (!field.querySelector(`img, a, .${mentionClass}`)) return text
  const aboutUserIds = [...field.querySelectorAll(`.${mentionClass}`)].map((mention) => mention.getAttribute('uid') ?? '')
  return { html: field.innerHTML, text, aboutUserIds }
}

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
export const escapeMarkup = (text: string | number) => String(text).replace(/[&<>"]/g, (sign) => entities[sign] ?? '')

const isName = (name: string) => /^[a-z][\w-]*$/i.test(name)

export function createMarkup(nodes: readonly NodeRecord[]): string {
  return nodes
    .map((node) => {
      if (node.type === 'text') return escapeMarkup(node.text)
      const { name, attrs = {}, children } = node
      if (!isName(name)) return ''
      const attributes = Object.entries(attrs).flatMap(([key, value]) => (isName(key) ? [` ${key}="${escapeMarkup(value)}"`] : []))
      return `<${name}${attributes.join('')}${children ? `>${createMarkup(children)}</${name}>` : ' />'}`
    })
    .join('')
}
