import { Big } from 'big.js'
import { globalData } from './globalData'
import { asListOf, asMapOf, asText, readJson, type Read } from '@/platform/records'

// Amounts are numbers or texts, as the server and input fields give them; all sums are exact decimals.

export type Amount = number | string

const asFeeTier = asMapOf(asText)
/** One tier of a fee list, such as `{ '50-250 USD': '18% + 3 元' }`. */
export type FeeTier = Read<typeof asFeeTier>
export const readFeeTiers = (text: string) => readJson(text, asListOf(asFeeTier)) ?? []

function readDecimal(value: unknown): Big | undefined {
  try {
    return new Big(typeof value === 'string' ? value.trim() : Number(value ?? Number.NaN))
  } catch {
    return undefined
  }
}

function readPositive(value: unknown): Big | undefined {
  const decimal = readDecimal(value)
  return decimal?.gt(0) ? decimal : undefined
}

const calculate = (a: Amount, b: Amount, step: (a: Big, b: Big) => Big): number => {
  const [left, right] = [readDecimal(a), readDecimal(b)]
  return left && right ? step(left, right).toNumber() : Number.NaN
}

export const multiplyDecimal = (a: Amount, b: Amount) => calculate(a, b, (left, right) => left.times(right))
export const addDecimal = (a: Amount, b: Amount) => calculate(a, b, (left, right) => left.plus(right))

/** Yuan as whole fen, half up; dollars as cents. */
export const toFen = (yuan: Amount): number => readDecimal(yuan)?.times(100).round(0, Big.roundHalfUp).toNumber() ?? Number.NaN

/** With whole fen, half up; `rate`: yuan for one dollar. Only to be shown: `toYuan`. */
export const dollarsToYuan = (dollars: Amount, rate: Amount) =>
  calculate(dollars, rate, (left, right) => left.times(right).round(2, Big.roundHalfUp))

/** Fen as yuan: "12" or "12.50". */
export function centsToYuan(cents: Amount): string {
  const yuan = readDecimal(cents)?.div(100)
  return yuan ? yuan.toFixed(yuan.eq(yuan.round(0)) ? 0 : 2) : ''
}

/** Two decimals, never more than the exact product: what somebody is paid. */
export function multiplyRoundDown(a: Amount, b: Amount): string {
  const [left, right] = [readDecimal(a), readDecimal(b)]
  if (!left || !right) return ''
  const product = left.times(right)
  return product.toFixed(2, product.lt(0) ? Big.roundUp : Big.roundDown)
}

export function divideByRate(price: Amount, rate: Amount, decimals = 2): number {
  const [dividend, divisor] = [readDecimal(price), readDecimal(rate)]
  if (!dividend || !divisor || divisor.eq(0)) throw new Error('输入无效：价格和汇率必须是有效数字，汇率不能为零。')
  return dividend.div(divisor).round(decimals, Big.roundHalfUp).toNumber()
}

/** For price fields while the user types: drops what is too much, rounds nothing. */
export const truncateDecimals = (text: Amount, decimals = 2): string =>
  String(text).replace(new RegExp(`^(\\d+(?:\\.\\d{0,${decimals}})?).*$`, 's'), '$1')

/** "1,234.50"; a negative amount as a whole number; empty for what is no number. */
export function formatThousands(value: Amount, decimals = 2): string {
  const amount = readDecimal(value)
  if (!amount) return ''
  const [whole = '', fraction] = (amount.lt(0) ? String(amount.round(0).toNumber() || 0) : amount.toFixed(decimals)).split('.')
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, ',')
  return fraction === undefined ? grouped : `${grouped}.${fraction}`
}

/** High prices end in "+"; nothing for a price that is not hidden. */
export function formatHiddenPrice(price: Amount, aiLimit?: { hidePriceLimit?: number }): string | undefined {
  return readDecimal(price)?.gte(aiLimit?.hidePriceLimit ?? 50000) ? `${formatThousands(price)}+` : undefined
}

/** Rows of lists show no price estimate. */
export const isAiPriceVisible = (_row?: unknown, _aiLimit?: unknown, _flag?: boolean) => false

/** A row's price in US dollars; 0 when it has none. */
export function getUsdPrice(row: object, usdField = 'usdPrice', yuanField = 'price'): number {
  const fields = row as Record<string, unknown>
  const dollars = readPositive(fields[usdField])
  if (dollars) return dollars.toNumber()
  const yuan = readPositive(fields[yuanField])
  const rate = readPositive(fields.usdRate) ?? readPositive(globalData.exchangeRate)
  return yuan && rate ? divideByRate(yuan.toString(), rate.toString()) : 0
}

function convert(amount: Amount, rate: Amount, step: (amount: Big, rate: Big) => Big): string {
  const [value, divisor] = [readDecimal(amount), readPositive(rate)]
  if (!value) return ''
  return divisor ? formatThousands(step(value, divisor).toString()) : '--'
}

// Amounts in the other currency, to show: by the configured rate unless another is given, "--" while that is 0.

export const toDollars = (yuan: Amount, rate: Amount = globalData.exchangeRate) =>
  convert(yuan, rate, (value, divisor) => value.div(divisor))
export const toYuan = (dollars: Amount, rate: Amount = globalData.exchangeRate) =>
  convert(dollars, rate, (value, factor) => value.times(factor))

/** The rate text of the first tier that holds the amount, such as "18% + 3 元"; empty without one. */
export function findFeeTier(amount: Amount, tiers: FeeTier[] | undefined): string {
  const value = readDecimal(amount)
  if (!value || value.lt(0) || !Array.isArray(tiers)) return ''
  for (const tier of tiers) {
    const [key, rate] = Object.entries(tier ?? {})[0] ?? []
    const [from, to] = key?.match(/\d+(?:\.\d+)?/g) ?? []
    if (!key || !from || value.lt(from)) continue
    if (/[-—–~]/.test(key) && to && value.gte(to)) continue
    return String(rate ?? '')
  }
  return ''
}

export { findFeeTier as getFeeText }

/** The percentage of a tier text, or of the tier that holds the amount. */
export function getFeeRate(...args: [tierText: string] | [amount: Amount, tiers: FeeTier[] | undefined]): number {
  const text = args.length === 1 ? args[0] : findFeeTier(...args)
  return readDecimal(/(\d+(?:\.\d+)?)\s*%/.exec(text)?.[1] ?? text)?.toNumber() ?? 0
}

/** Not rounded. The fixed part of a tier is in yuan: give the exchange rate as `divisor` for a fee in dollars. */
export function computeFee(amount: Amount, tiers: FeeTier[] | undefined, divisor: Amount = 1): number {
  const value = readDecimal(amount)
  const tier = findFeeTier(amount, tiers)
  if (!value || !tier) return 0
  const fixed = readDecimal(/\+\s*(\d+(?:\.\d+)?)/.exec(tier)?.[1]) ?? new Big(0)
  return value
    .times(getFeeRate(tier))
    .div(100)
    .plus(fixed.div(readPositive(divisor) ?? 1))
    .toNumber()
}
