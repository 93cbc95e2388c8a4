import { addDecimal, computeFee, findFeeTier, multiplyDecimal, type FeeTier } from '@/utils/money'

// The prices of a listing, as they are typed, and what its seller gets.

/** Yuan; nothing for what is no price. */
export function readPrice(text: string): number | undefined {
  const price = text.trim() === '' ? Number.NaN : Number(text)
  return Number.isFinite(price) && price >= 0 ? price : undefined
}

export type PriceField = 'rmbPrice' | 'refuseRmbPrice' | 'instantRmbPrice'

/** Which prices of a listing contradict each other, or are none: nothing is listed for free. */
export function findPriceFaults(form: Record<PriceField, string> & { offerType: 0 | 2 }): PriceField[] {
  const price = readPrice(form.rmbPrice) ?? 0
  const faults = new Set<PriceField>(price > 0 ? [] : ['rmbPrice'])
  if (form.offerType !== 0) return [...faults]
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
  const rate = multiplyDecimal(percent, 0.01)
  return { fee: multiplyDecimal(price, rate), rest: multiplyDecimal(price, addDecimal(1, -rate)) }
}

/** The same on eBay, in dollars. `rate`: yuan for one of them. */
export function splitEbayFee(ebayRmbPrice: string, tiers: FeeTier[] | undefined, rate: number) {
  const price = readPrice(ebayRmbPrice) ?? 0
  const fee = price > 0 ? computeFee(price, tiers, rate) : 0
  return { tier: (price > 0 && findFeeTier(price, tiers)) || '0%', fee, rest: addDecimal(price, -fee) }
}
