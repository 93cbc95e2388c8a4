import DOMPurify from 'dompurify'

const colour = /^(#[\da-f]{3,8}|[a-z]+|rgba?\([\d.,%\s]+\))$/i

/** Allowed CSS properties and values. Others could cover the app, catch its taps or report who reads the text. */
const allowedStyles: Record<string, RegExp> = {
  color: colour,
  'background-color': colour,
  'font-size': /^(9|1\d|2[0-4])(\.\d+)?px$/i,
  'font-style': /^(normal|italic|oblique)$/i,
  'font-weight': /^(normal|bold|bolder|lighter|[1-9]00)$/i,
  'text-align': /^(left|center|right|justify|start|end)$/i,
  'text-decoration': /^(none|underline|line-through)$/i,
}

function isAllowedStyle(declaration: string): boolean {
  const [name = '', value = '', ...rest] = declaration.split(':').map((part) => part.trim())
  const pattern = Object.hasOwn(allowedStyles, name.toLowerCase()) ? allowedStyles[name.toLowerCase()] : undefined
  return rest.length === 0 && pattern?.test(value) === true
}

export const keepAllowedStyles = (style: string) => style.split(';').filter(isAllowedStyle).join(';')

/** Class of a mentioned person's name. The element's `uid` is that person's id. */
export const mentionClass = 'nickname'

DOMPurify.addHook('uponSanitizeAttribute', (_, attribute) => {
  if (attribute.attrName === 'style') attribute.attrValue = keepAllowedStyles(attribute.attrValue)
  // The app's own classes could place the text over the page.
  if (attribute.attrName === 'class' && attribute.attrValue !== mentionClass) attribute.keepAttr = false
})

const textTags = ['span', 'b', 'strong', 'i', 'em', 'u', 'font', 'br', 'p', 'div']

/** Makes markup safe for `v-html`. Keeps only text and its style: no scripts, links or pictures, and nothing that covers the page. */
export const sanitizeMarkup = (markup: string | null | undefined) =>
  DOMPurify.sanitize(markup ?? '', { ALLOWED_TAGS: textTags, ALLOWED_ATTR: ['style', 'color'] })

/** Like `sanitizeMarkup`, for chat messages and comments: also allows pictures, links and mentions. URLs must be http or https. */
export const sanitizeRichText = (markup: string | null | undefined) =>
  DOMPurify.sanitize(markup ?? '', {
    ALLOWED_TAGS: [...textTags, 'img', 'a'],
    ALLOWED_ATTR: ['style', 'color', 'src', 'alt', 'href', 'class', 'uid'],
    ALLOWED_URI_REGEXP: /^https?:/i,
    ADD_URI_SAFE_ATTR: ['color', 'uid'],
  })

/** Like `sanitizeMarkup`, for posts: also allows headings, lists and pictures. URLs must be http or https. */
export function sanitizePost(markup: string | null | undefined): string {
  const post = DOMPurify.sanitize(markup ?? '', {
    ALLOWED_TAGS: [...textTags, 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'ul', 'ol', 'li', 'img'],
    ALLOWED_ATTR: ['style', 'color', 'src', 'alt', 'width', 'height'],
    ALLOWED_URI_REGEXP: /^https?:/i,
    ADD_URI_SAFE_ATTR: ['color', 'width', 'height'],
    RETURN_DOM: true,
  })
  for (const picture of post?.querySelectorAll('img') ?? []) {
    picture.setAttribute('loading', 'lazy')
    // Screen readers skip pictures without a description.
    picture.alt ||= '配图'
  }
  return post?.innerHTML ?? ''
}
