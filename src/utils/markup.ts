import DOMPurify from 'dompurify'

const colour = /^(#[\da-f]{3,8}|[a-z]+|rgba?\([\d.,%\s]+\))$/i

/** What text may look like. All else could lie over the app, take its taps or report who reads it. */
const looks: Record<string, RegExp> = {
  color: colour,
  'background-color': colour,
  'font-size': /^(9|1\d|2[0-4])(\.\d+)?px$/i,
  'font-style': /^(normal|italic|oblique)$/i,
  'font-weight': /^(normal|bold|bolder|lighter|[1-9]00)$/i,
  'text-align': /^(left|center|right|justify|start|end)$/i,
  'text-decoration': /^(none|underline|line-through)$/i,
}

function isLook(declaration: string): boolean {
  const [name = '', value = '', ...rest] = declaration.split(':').map((part) => part.trim())
  const look = Object.hasOwn(looks, name.toLowerCase()) ? looks[name.toLowerCase()] : undefined
  return rest.length === 0 && look?.test(value) === true
}

export const keepLooks = (style: string) => style.split(';').filter(isLook).join(';')

DOMPurify.addHook('uponSanitizeAttribute', (_, attribute) => {
  if (attribute.attrName === 'style') attribute.attrValue = keepLooks(attribute.attrValue)
})

/** For `v-html`: the text from outside with its look, and nothing that covers, loads, links or runs. */
export const sanitizeMarkup = (markup: string | null | undefined) =>
  DOMPurify.sanitize(markup ?? '', { ALLOWED_TAGS: ['span', 'b', 'strong', 'i', 'em', 'u', 'font', 'br', 'p', 'div'], ALLOWED_ATTR: ['style', 'color'] })
