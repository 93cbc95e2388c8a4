import { mentionClass } from '@/utils/markup'

// What stands in the rich editor, as others read and write it.

/** Plain text, as long as there is nothing else. */
export type RichText = string | { html: string; text: string; aboutUserIds: string[] }

/** Markup as data. */
export type NodeRecord =
  | { type: 'text'; text: string }
  | { type?: 'node'; name: string; attrs?: Record<string, string | number>; children?: NodeRecord[] }

export const isMention = (node: Node | null): node is HTMLElement => node instanceof HTMLElement && node.classList.contains(mentionClass)

function listTexts(node: Node): string {
  if (node.nodeType === Node.TEXT_NODE) return node.textContent ?? ''
  return node.nodeName === 'BR' ? '\n' : [...node.childNodes].map(listTexts).join('')
}

/** Browsers leave a line break behind when everything was deleted. */
const isBlank = ({ childNodes: [first, ...others] }: HTMLElement) => !first || (first.nodeName === 'BR' && others.length === 0)

export const plainText = (field: HTMLElement) => (isBlank(field) ? '' : listTexts(field))

/** Where the sign at a place of the text begins: an emoji takes two places, and half of one is none. */
export const signStart = (text: string, at: number) => (at > 0 && /[\uDC00-\uDFFF]/.test(text[at] ?? '') ? at - 1 : at)

export function readRichText(field: HTMLElement): RichText {
  const text = plainText(field)
  if (!field.querySelector(`img, a, .${mentionClass}`)) return text
  const aboutUserIds = [...field.querySelectorAll(`.${mentionClass}`)].map((mention) => mention.getAttribute('uid') ?? '')
  return { html: field.innerHTML, text, aboutUserIds }
}

const signs: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
export const escapeMarkup = (text: string | number) => String(text).replace(/[&<>"]/g, (sign) => signs[sign] ?? '')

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
