import { Big } from 'big.js'
import { globalData } from './globalData'
import { asListOf, asMapOf, asText, readJson, type Read } from '@/platform/records'

// Amounts are numbers or text, as received from the server and from input fields. All calculations use exact decimals.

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

/** Converts yuan to whole fen (dollars to cents), rounding half up. */
export const toFen = (yuan: Amount): number => readDecimal(yuan)?.times(100).round(0, Big.roundHalfUp).toNumber() ?? Number.NaN

/** Rounds half up to whole fen. `rate`: yuan per dollar. For amounts that are only displayed, use `toYuan`. */
export const dollarsToYuan = (dollars: Amount, rate: Amount) =>
  calculate(dollars, rate, (left, right) => left.times(right).round(2, Big.roundHalfUp))

/** Converts fen to yuan: "12" or "12.50". */
export function centsToYuan(cents: Amount): string {
  const yuan = readDecimal(cents)?.div(100)
  return yuan ? yuan.toFixed(yuan.eq(yuan.round(0)) ? 0 : 2) : ''
}

/** Multiplies and rounds down to two decimals. For payouts, which must never exceed the exact product. */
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

/** Cuts extra decimals without rounding, for price fields while the user types. */
export const truncateDecimals = (text: Amount, decimals = 2): string =>
  String(text).replace(new RegExp(`^(\\d+(?:\\.\\d{0,${decimals}})?).*$`, 's'), '$1')

/** "1,234.50". Negative amounts are rounded to whole numbers. Returns empty text for anything that isn't a number. */
export function formatThousands(value: Amount, decimals = 2): string {
  const amount = readDecimal(value)
  if (!amount) return ''
  const [whole = '', fraction] = (amount.lt(0) ? String(amount.round(0).toNumber() || 0) : amount.toFixed(decimals)).split('.')
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, ',')
  return fraction === undefined ? grouped : `${grouped}.${fraction}`
}

/** Returns "50,000.00+" for prices of at least `hidePriceLimit`, and undefined for lower prices. */
export function formatHiddenPrice(price: Amount, aiLimit?: { hidePriceLimit?: number }): string | undefined {
  return readDecimal(price)?.gte(aiLimit?.hidePriceLimit ?? 50000) ? `${formatThousands(price)}+` : undefined
}

/** Lists never show price estimates. */
export const isAiPriceVisible = (_row?: unknown, _aiLimit?: unknown, _flag?: boolean) => false

/** A row's price in US dollars, or 0 when it has no price. */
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

// Amounts converted for display, by the configured rate by default. Returns "--" when the rate is 0.

export const toDollars = (yuan: Amount, rate: Amount = globalData.exchangeRate) =>
  convert(yuan, rate, (value, divisor) => value.div(divisor))
export const toYuan = (dollars: Amount, rate: Amount = globalData.exchangeRate) =>
  convert(dollars, rate, (value, factor) => value.times(factor))

/** The rate of the first tier that includes the amount, such as "18% + 3 元". Empty when no tier does. */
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

/** The percentage in a tier's text, or of the tier that includes the amount. */
export function getFeeRate(...args: [tierText: string] | [amount: Amount, tiers: FeeTier[] | undefined]): number {
  const text = args.length === 1 ? args[0] : findFeeTier(...args)
  return readDecimal(/(\d+(?:\.\d+)?)\s*%/.exec(text)?.[1] ?? text)?.toNumber() ?? 0
}

/** The fee for an amount, not rounded. A tier's fixed part is in yuan: for a fee in dollars, pass the exchange rate as `divisor`. */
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
