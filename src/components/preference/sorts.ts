const sortNames = ['最新上架', '最快结束', '价格低到高', '价格高到低', '出价最多'] as const

/** Sorts for the cards found by the user's tags. */
export type PreferenceSort = (typeof sortNames)[number]

/** All sorts, the chosen one first. */
export const listSorts = (chosen: PreferenceSort): PreferenceSort[] => [chosen, ...sortNames.filter((name) => name !== chosen)]
