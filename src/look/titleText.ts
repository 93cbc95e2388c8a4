const joiner = '\u2060'
const fixedBlank = '\u00a0'

/**
 * Formats a card title for display: allows line breaks after "·" but not before it, and none within "KVT 10" or
 * "05/10编". The backend may send a number as title.
 */
export const titleText = (title: string | number = '') =>
  String(title)
    .replaceAll('·', `${joiner}·`)
    .replace(/([A-Z]{2}) (\d)/g, `$1${fixedBlank}$2`)
    .replace(/(\d)编/g, `$1${joiner}编`)

/** Reverses `titleText`, for text copied from the screen. */
export const plainTitle = (text: string) => text.replaceAll(joiner, '').replaceAll(fixedBlank, ' ')
