const joiner = '\u2060'

/** A card's title as it is shown: names break after their "·", never before. */
export const titleText = (title = '') => title.replaceAll('·', `${joiner}·`)

/** As it was before: for what somebody copied from the screen. */
export const plainTitle = (text: string) => text.replaceAll(joiner, '')
