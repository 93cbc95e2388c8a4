import type { LoadOptions } from '@/serve/operation'
import { orderApi, type OfferListing } from '@/serve/order'

/** For `readUnlisted`: loads the current record of a listing that has left its list. */
export const findOffer = ({ offerId }: Pick<OfferListing, 'offerId'>, loadOptions: LoadOptions) =>
  orderApi.getQuoteCardDetail(offerId, loadOptions)
