import { isClosed } from '@/components/offer/thread'
import type { OfferListing } from '@/serve/order'
import { isMe } from '@/utils/account'
import { readTime } from '@/utils/time'

export type OfferState = 'over' | 'removed' | 'sold' | 'own' | 'open' | 'fixed'

/** What the viewer can do about a listing at the server's time `now`, in Unix seconds. */
export function offerState({ expirationAt, isDeleted, orderStatus, itemOwnerId, userId, offerType }: OfferListing, now: number): OfferState {
  if ((readTime(expirationAt) ?? 0) <= now) return 'over'
  if (isDeleted === 1 || isClosed(orderStatus)) return 'removed'
  if (Number(orderStatus) > 0) return 'sold'
  if (isMe(itemOwnerId ?? userId)) return 'own'
  return offerType === 0 ? 'open' : 'fixed'
}

export const endedOffers: Partial<Record<OfferState, string>> = { over: '已结束', removed: '已下架', sold: '已售出' }

/** Yuan to show, and dollars for a listing that only has those; nothing while neither is known. `rate`: yuan for a dollar. */
export function offerPrice({ orderStatus, finalPrice, rmbPrice, ebayRmbPrice = 0 }: OfferListing, isOwn: boolean, rate: number): { yuan?: number; dollars?: number } {
  const own = Number((Number(orderStatus) > 1 ? finalPrice : rmbPrice) ?? 0)
  const yuan = own > 0 ? own : !isOwn && ebayRmbPrice > 0 && rate > 0 ? Math.round(ebayRmbPrice * rate * 100) / 100 : undefined
  return { yuan, dollars: ebayRmbPrice > 0 && (isOwn || yuan === undefined) ? ebayRmbPrice : undefined }
}
