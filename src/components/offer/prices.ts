import { SaleStatus } from '@/serve/records/order'
import { OfferType, type OfferListing } from '@/serve/records/quotation'
import { addDecimal, computeFee, dollarsToYuan, findFeeTier, multiplyDecimal, type FeeTier } from '@/utils/money'

// What a listing costs: as it is shown, as it is typed, and what its seller gets of it. `rate`: yuan for a dollar.

interface ListedPrice {
  sign: '￥' | '$'
  /** Missing where the listing has none. */
  amount?: number
  /** What it costs on eBay, where it also has a price here. */
  dollars?: number
  /** What its dollars come to. */
  yuan?: number
}

const dollarsOf = ({ eBayRmbPrice, ebayRmbPrice }: Partial<OfferListing>) => Number(eBayRmbPrice ?? ebayRmbPrice ?? 0)

/** What a listing costs, or went for. */
export function listedPrice(listing: Partial<OfferListing>): ListedPrice {
  const isSold = Number(listing.orderStatus) > SaleStatus.unpaid
  const yuan = Number((isSold ? listing.finalPrice : listing.rmbPrice) ?? 0)
  const dollars = dollarsOf(listing)
  if (!(yuan > 0)) return dollars > 0 ? { sign: '$', amount: dollars } : { sign: '￥' }
  return { sign: '￥', amount: yuan, ...(dollars > 0 && Number(listing.orderStatus) <= SaleStatus.unpaid && { dollars }) }
}

/** The same in the eBay zone, where dollars come first. */
export function ebayPrice(listing: Partial<OfferListing>, rate: OfferListing['usdRate']): ListedPrice {
  const dollars = dollarsOf(listing)
  if (!(dollars > 0)) return listedPrice(listing)
  const yuan = dollarsToYuan(dollars, rate ?? 0)
  return { sign: '$', amount: dollars, ...(yuan > 0 && { yuan }) }
}

/** The same on its own page. Buyers pay in yuan, also for what has only a price in dollars; its owner sees both as they were set. */
export function offerPrice(listing: OfferListing, isOwn: boolean, rate: number): ListedPrice {
  const { sign, amount } = listedPrice(listing)
  const dollars = dollarsOf(listing)
  if (sign === '￥') return { sign, amount, ...(isOwn && dollars > 0 && { dollars }) }
  const yuan = isOwn ? 0 : dollarsToYuan(dollars, rate)
  return yuan > 0 ? { sign: '￥', amount: yuan } : { sign, amount }
}

/** What somebody pays who buys it at once, on eBay in dollars; nothing while nobody knows. */
export const buyPrice = ({ rmbPrice = 0, ebayRmbPrice = 0 }: OfferListing, isEbay: boolean, rate: number): number | undefined =>
  (isEbay ? ebayRmbPrice : rmbPrice > 0 ? Number(rmbPrice) : dollarsToYuan(ebayRmbPrice, rate)) || undefined

/** Nothing for what is no price. */
export function readPrice(typed: string): number | undefined {
  const price = typed.trim() === '' ? Number.NaN : Number(typed)
  return Number.isFinite(price) && price >= 0 ? price : undefined
}

export type PriceField = 'rmbPrice' | 'refuseRmbPrice' | 'instantRmbPrice'

/** Which prices of a listing contradict each other, or are none: nothing is listed for free. */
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

export const sayPriceFault = (faults: PriceField[]) => (faults.includes('rmbPrice') ? '一口价金额必须大于0' : '接报价信息填写不对')

/** What the seller gives and gets, in yuan; the fee in percent. */
export function splitFee(rmbPrice: string, percent: number) {
  const price = readPrice(rmbPrice) ?? 0
  const fee = multiplyDecimal(price, multiplyDecimal(percent, 0.01))
  return { fee, rest: addDecimal(price, -fee) }
}

/** The same on eBay, in dollars. */
export function splitEbayFee(ebayRmbPrice: string, tiers: FeeTier[] | undefined, rate: number) {
  const price = readPrice(ebayRmbPrice) ?? 0
  const fee = price > 0 ? computeFee(price, tiers, rate) : 0
  return { tier: (price > 0 && findFeeTier(price, tiers)) || '0%', fee, rest: addDecimal(price, -fee) }
}
