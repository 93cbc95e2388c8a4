const joiner = '\u2060'
const fixedBlank = '\u00a0'

/** A card's title as it is shown: names break after their "·", never before, and "KVT 10" and "05/10编" not at all. The backend may have one that is a number. */
export const titleText = (title: string | number = '') =>
  String(title)
    .replaceAll('·', `${joiner}·`)
    .replace(/([A-Z]{2}) (\d)/g, `$1${fixedBlank}$2`)
    .replace(/(\d)编/g, `$1${joiner}编`)

/** As it was before: for what somebody copied from the screen. */
export const plainTitle = (text: string) => text.replaceAll(joiner, '').replaceAll(fixedBlank, ' ')
