/** What a text joins with commas. The backend may have none. */
export const splitList = (text?: string | null) => (text ?? '').split(',').filter(Boolean)

/** Of a configuration that names who may see something. `ids`: "all", or user ids joined by commas. */
export const isShownTo = (ids: string, userId: number) => ids.includes('all') || (userId > 0 && ids.split(',').includes(String(userId)))
