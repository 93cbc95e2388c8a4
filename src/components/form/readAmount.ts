import { truncateDecimals } from '@/utils/money'

/** What an amount field holds after somebody typed or pasted: further decimals are dropped, never rounded; what is no amount changes nothing. */
export function readAmount(typed: string, before: string, decimals: number): string {
  // Chinese keyboards have points of their own, and copied amounts bring signs and commas.
  const text = typed.replace(/[。．]/g, '.').replace(/[￥¥$,，\s]/g, '')
  if (!/^\d*\.?\d*$/.test(text)) return before
  return truncateDecimals(text.replace(/^0+(?=\d)/, '').replace(/^\./, '0.'), decimals)
}
