import { collector } from './accounts'
import { state } from './answer'

/** Favourite cards, as "user cabinetId". The cards of auctions count like all others. */
export const favourites = state(() => new Set([4, 9, 16, 23, 35].map((n) => `${collector} ${700_001 + n}`)))

export const isFavourite = (userId: number, cabinetId: number) => favourites.has(`${userId} ${cabinetId}`)
