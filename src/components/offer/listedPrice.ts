import type { OfferListing } from '@/serve/order'
import { multiplyDecimal } from '@/utils/money'

interface ListedPrice {
  sign: '￥' | '$'
  /** Missing where the listing has none. */
  amount?: number
  /** What it costs on eBay, where it also has a price here. */
  dollars?: number
  /** What its dollars come to. */
  yuan?: number
}

/** What a listing costs, or went for. */
export function listedPrice({ orderStatus, finalPrice, rmbPrice, eBayRmbPrice, ebayRmbPrice }: Partial<OfferListing>): ListedPrice {
  const yuan = Number((Number(orderStatus) > 1 ? finalPrice : rmbPrice) ?? 0)
  const dollars = Number(eBayRmbPrice ?? ebayRmbPrice ?? 0)
  if (!(yuan > 0)) return dollars > 0 ? { sign: '$', amount: dollars } : { sign: '￥' }
  return { sign: '￥', amount: yuan, ...(dollars > 0 && Number(orderStatus) < 2 && { dollars }) }
}

/** The same in the eBay zone, where dollars come first. `rate`: yuan for one of them. */
export function ebayPrice(listing: Partial<OfferListing>, rate: OfferListing['usdRate']): ListedPrice {
  const dollars = Number(listing.eBayRmbPrice ?? listing.ebayRmbPrice ?? 0)
  if (!(dollars > 0)) return listedPrice(listing)
  const yuan = multiplyDecimal(dollars, rate ?? 0)
  return { sign: '$', amount: dollars, ...(yuan > 0 && { yuan }) }
}
