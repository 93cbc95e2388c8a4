import type { LoadOptions } from '@/serve/operation'
import { orderApi, type OfferListing } from '@/serve/order'

/** For lists: a card that takes offers and is no longer where it was, as it stands now. */
export const findOffer = ({ offerId }: Pick<OfferListing, 'offerId'>, loadOptions: LoadOptions) =>
  orderApi.getQuoteCardDetail(offerId, loadOptions)
