import { ListedOn, type OfferListing } from '@/serve/records/quotation'
import { SaleStatus } from '@/serve/records/order'
import { readTime } from '@/utils/time'

const never = '0001-01-01 00:00:00'

/** End of the listing in Unix seconds; 0 when unknown. `isTimed`: false for a card on sale without a time limit. */
export const listingEnd = ({ expirationAt, onSaleExpireTs }: Partial<OfferListing>) => ({
  isTimed: onSaleExpireTs !== never,
  seconds: readTime(expirationAt || onSaleExpireTs) ?? 0,
})

const sold: readonly number[] = [SaleStatus.paid, SaleStatus.shipped, SaleStatus.done]

export const canBeFavourite = ({ orderStatus }: Partial<OfferListing>) => typeof orderStatus === 'number' && !sold.includes(orderStatus)

export const isUnderReview = ({ listFlag, ebayItemOrderStatus }: Partial<OfferListing>) =>
  (listFlag === ListedOn.ebay || listFlag === ListedOn.both) && typeof ebayItemOrderStatus === 'number' && ebayItemOrderStatus !== 1
