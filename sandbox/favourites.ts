import { collector } from './accounts'
import { state } from './answer'

const ofAuctions = [4, 9, 16, 23, 35].map((n) => 700_001 + n)
/** Cards in the cabinets of other users; every tenth is for offers. */
const ofCabinets = Array.from({ length: 24 }, (_, n) => 600_027 + n)

/** Favourite cards as "userId cabinetId", including auctioned ones. */
export const favourites = state(() => new Set([...ofAuctions, ...ofCabinets].map((cabinetId) => `${collector} ${cabinetId}`)))

export const isFavourite = (userId: number, cabinetId: number) => favourites.has(`${userId} ${cabinetId}`)
