import type { OfferListing } from '@/serve/order'
import { readTime } from '@/utils/time'

const never = '0001-01-01 00:00:00'

/** Until when it is listed, in Unix seconds; 0 where nobody can say. */
export const listingEnd = ({ expirationAt, onSaleExpireTs }: Partial<OfferListing>) => ({
  isTimed: onSaleExpireTs !== never,
  seconds: readTime(expirationAt || onSaleExpireTs) ?? 0,
})

/** Not once it is sold. */
export const canBeFavourite = ({ orderStatus }: Partial<OfferListing>) => typeof orderStatus === 'number' && ![2, 3, 4].includes(orderStatus)

export const isUnderReview = ({ listFlag, ebayItemOrderStatus }: Partial<OfferListing>) =>
  (listFlag === 2 || listFlag === 3) && typeof ebayItemOrderStatus === 'number' && ebayItemOrderStatus !== 1
