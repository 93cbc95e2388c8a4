import type { OfferListing } from '@/serve/order'

/** Yuan to show, and dollars for a listing that only has those; nothing while neither is known. `rate`: yuan for a dollar. */
export function offerPrice({ orderStatus, finalPrice, rmbPrice, ebayRmbPrice = 0 }: OfferListing, isOwn: boolean, rate: number): { yuan?: number; dollars?: number } {
  const own = Number((Number(orderStatus) > 1 ? finalPrice : rmbPrice) ?? 0)
  const yuan = own > 0 ? own : !isOwn && ebayRmbPrice > 0 && rate > 0 ? Math.round(ebayRmbPrice * rate * 100) / 100 : undefined
  return { yuan, dollars: ebayRmbPrice > 0 && (isOwn || yuan === undefined) ? ebayRmbPrice : undefined }
}
