import type { OfferListing } from '@/serve/order'

// What a listing costs on the pages about it. `rate`: yuan for a dollar.

/** Yuan to buy it at once: what its dollars come to, where it has no other price; nothing while nobody knows. */
export function buyPrice({ rmbPrice = 0, ebayRmbPrice = 0 }: Pick<OfferListing, 'rmbPrice' | 'ebayRmbPrice'>, rate: number): number | undefined {
  if (rmbPrice > 0) return Number(rmbPrice)
  return ebayRmbPrice > 0 && rate > 0 ? Math.round(ebayRmbPrice * rate * 100) / 100 : undefined
}

/** Yuan to show, and dollars for a listing that only has those; nothing while neither is known. */
export function offerPrice({ orderStatus, finalPrice, rmbPrice, ebayRmbPrice = 0 }: OfferListing, isOwn: boolean, rate: number): { yuan?: number; dollars?: number } {
  const own = Number((Number(orderStatus) > 1 ? finalPrice : rmbPrice) ?? 0)
  const yuan = own > 0 ? own : isOwn ? undefined : buyPrice({ ebayRmbPrice }, rate)
  return { yuan, dollars: ebayRmbPrice > 0 && (isOwn || yuan === undefined) ? ebayRmbPrice : undefined }
}
