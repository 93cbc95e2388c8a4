import { SaleStatus } from '@/serve/records/order'
import { OfferType, type OfferListing } from '@/serve/records/quotation'
import { addDecimal, computeFee, dollarsToYuan, findFeeTier, multiplyDecimal, type FeeTier } from '@/utils/money'

// Prices and fees of listings. `rate`: yuan per dollar.

interface ListedPrice {
  sign: '￥' | '$'
  /** Undefined when the listing has no price. */
  amount?: number
  /** The eBay price of a listing that also has a yuan price. */
  dollars?: number
  /** The dollar price in yuan. */
  yuan?: number
}

const dollarsOf = ({ eBayRmbPrice, ebayRmbPrice }: Partial<OfferListing>) => Number(eBayRmbPrice ?? ebayRmbPrice ?? 0)

/** The price of a listing, or the final price of a sold one. */
export function listedPrice(listing: Partial<OfferListing>): ListedPrice {
  const isSold = Number(listing.orderStatus) > SaleStatus.unpaid
  const yuan = Number((isSold ? listing.finalPrice : listing.rmbPrice) ?? 0)
  const dollars = dollarsOf(listing)
  if (!(yuan > 0)) return dollars > 0 ? { sign: '$', amount: dollars } : { sign: '￥' }
  return { sign: '￥', amount: yuan, ...(dollars > 0 && Number(listing.orderStatus) <= SaleStatus.unpaid && { dollars }) }
}

/** The price as shown in the eBay zone: dollars come first. */
export function ebayPrice(listing: Partial<OfferListing>, rate: OfferListing['usdRate']): ListedPrice {
  const dollars = dollarsOf(listing)
  if (!(dollars > 0)) return listedPrice(listing)
  const yuan = dollarsToYuan(dollars, rate ?? 0)
  return { sign: '$', amount: dollars, ...(yuan > 0 && { yuan }) }
}

/**
 * The price as shown on the listing's page. Buyers pay in yuan, even for cards with only a dollar price. The owner sees the prices as set.
 */
export function offerPrice(listing: OfferListing, isOwn: boolean, rate: number): ListedPrice {
  const { sign, amount } = listedPrice(listing)
  const dollars = dollarsOf(listing)
  if (sign === '￥') return { sign, amount, ...(isOwn && dollars > 0 && { dollars }) }
  const yuan = isOwn ? 0 : dollarsToYuan(dollars, rate)
  return yuan > 0 ? { sign: '￥', amount: yuan } : { sign, amount }
}

/** Price for buying at once, in dollars on eBay; undefined when there is none or the exchange rate is unknown. */
export const buyPrice = ({ rmbPrice = 0, ebayRmbPrice = 0 }: OfferListing, isEbay: boolean, rate: number): number | undefined =>
  (isEbay ? ebayRmbPrice : rmbPrice > 0 ? Number(rmbPrice) : dollarsToYuan(ebayRmbPrice, rate)) || undefined

/** Returns undefined for an invalid price. */
export function readPrice(typed: string): number | undefined {
  const price = typed.trim() === '' ? Number.NaN : Number(typed)
  return Number.isFinite(price) && price >= 0 ? price : undefined
}

export type PriceField = 'rmbPrice' | 'refuseRmbPrice' | 'instantRmbPrice'

/** Returns the fields with invalid or contradictory prices. A price of 0 is invalid. */
export function findPriceFaults(form: Record<PriceField, string> & { offerType: OfferType }): PriceField[] {
  const price = readPrice(form.rmbPrice) ?? 0
  const faults = new Set<PriceField>(price > 0 ? [] : ['rmbPrice'])
  if (form.offerType !== OfferType.open) return [...faults]
  const limit = (field: PriceField) => {
    const value = form[field].trim() === '' ? 0 : readPrice(form[field])
    if (value === undefined) faults.add(field)
    return value ?? 0
  }
  const [refuse, instant] = [limit('refuseRmbPrice'), limit('instantRmbPrice')]
  if (refuse > 0 && instant > 0 && instant <= refuse) faults.add('refuseRmbPrice').add('instantRmbPrice')
  if (price > 0 && instant > price) faults.add('instantRmbPrice')
  return [...faults]
}

export const priceFaultText = (faults: PriceField[]) => (faults.includes('rmbPrice') ? '一口价金额必须大于0' : '接报价信息填写不对')

/** The fee and what remains for the seller, in yuan. */
export function splitFee(rmbPrice: string, percent: number) {
  const price = readPrice(rmbPrice) ?? 0
  const fee = multiplyDecimal(price, multiplyDecimal(percent, 0.01))
  return { fee, rest: addDecimal(price, -fee) }
}

/** The fee and what remains for the seller on eBay, in dollars. */
export function splitEbayFee(ebayRmbPrice: string, tiers: FeeTier[] | undefined, rate: number) {
  const price = readPrice(ebayRmbPrice) ?? 0
  const fee = price > 0 ? computeFee(price, tiers, rate) : 0
  return { tier: (price > 0 && findFeeTier(price, tiers)) || '0%', fee, rest: addDecimal(price, -fee) }
}
