const sortNames = ['最新上架', '最快结束', '价格低到高', '价格高到低', '出价最多'] as const

/** How the cards under the user's tags are sorted. */
export type PreferenceSort = (typeof sortNames)[number]

/** The chosen one first. */
export const listSorts = (chosen: PreferenceSort): PreferenceSort[] => [chosen, ...sortNames.filter((name) => name !== chosen)]
