type Sign = '￥' | '$'

/** Format of an amount. Further decimals are dropped, not rounded. */
export interface AmountRules {
  decimals?: number
  sign?: Sign
}

/** Value of a field with invalid text. As a number it is NaN, so every comparison fails. */
export const invalidAmount = 'NaN'
export const amountFault = '请输入正确的金额'

const signs = { '￥': /^[¥￥]|元$/g, $: /^\$/g }

/** Converts full-width characters and the full stop of Chinese keyboards to ASCII. */
export const toPlain = (typed: string) =>
  typed.replace(/[！-～]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) - 0xfee0)).replace(/[。｡]/g, '.')

/** Thousands with one kind of separator, and optional decimals after a different one. */
const thousandsPattern = /^[1-9]\d{0,2}([,.\s])\d{3}(?:\1\d{3})*(?:(?!\1)[.,]\d*)?$/

/** Reads a typed or pasted amount. Returns text such as "1250.50", "" for an empty text, and undefined for an invalid one. */
export function readAmount(typed: string, { decimals = 2, sign = '￥' }: AmountRules = {}): string | undefined {
  const text = toPlain(typed).trim().replace(signs[sign], '').trim()
  if (text === '') return ''
  const [, separator] = (/^\d*\.\d*$/.test(text) ? undefined : thousandsPattern.exec(text)) ?? []
  // A comma that doesn't separate thousands is a decimal point.
  const decimal = (separator ? text.replaceAll(separator, '') : text).replace(',', '.')
  if (!/^\d*\.?\d*$/.test(decimal)) return undefined
  const [whole = '', fraction = ''] = decimal.split('.')
  const kept = fraction.slice(0, decimals)
  // "." alone is the beginning of an amount, not an error.
  if (!whole && !fraction) return ''
  return (whole.replace(/^0+(?=\d)/, '') || '0') + (kept && `.${kept}`)
}

/** Drops surplus decimals while typing. Digits after a comma stay: it may separate thousands. */
export const dropExtraDecimals = (typed: string, { decimals = 2 }: AmountRules = {}) =>
  typed.replace(new RegExp(`([.。]\\d{${decimals}})\\d+(?![\\d.,])`), '$1')
