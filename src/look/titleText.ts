/** A card's title as it is shown: names break after their "·", never before. */
export const titleText = (title = '') => title.replaceAll('·', '\u2060·')
