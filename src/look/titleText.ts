const joiner = '\u2060'

/** A card's title as it is shown: names break after their "·", never before. The backend may have one that is a number. */
export const titleText = (title: string | number = '') => String(title).replaceAll('·', `${joiner}·`)

/** As it was before: for what somebody copied from the screen. */
export const plainTitle = (text: string) => text.replaceAll(joiner, '')
