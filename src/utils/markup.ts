import DOMPurify from 'dompurify'

/** For `v-html`: keeps the looks of text from outside, and nothing that loads, links or runs. */
export const sanitizeMarkup = (markup: string | null | undefined) =>
  DOMPurify.sanitize(markup ?? '', { ALLOWED_TAGS: ['span', 'b', 'strong', 'i', 'em', 'u', 'font', 'br', 'p', 'div'], ALLOWED_ATTR: ['style', 'color'] })
