type Sign = '￥' | '$'

/** How a field takes amounts: further decimals are dropped, never rounded. */
export interface AmountRules {
  decimals?: number
  sign?: Sign
}

/** What a field hands on while its text is no amount: nothing computes with it, and no comparison lets it pass. */
export const unreadable = 'NaN'
export const amountFault = '请输入正确的金额'

const signs = { '￥': /^[¥￥]|元$/g, $: /^\$/g }

/** Full-width forms, and the point of Chinese keyboards. */
export const toPlain = (typed: string) =>
  typed.replace(/[！-～]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) - 0xfee0)).replace(/[。｡]/g, '.')

/** Groups of three digits, parted alike, with decimals behind another sign. */
const parted = /^[1-9]\d{0,2}([,.\s])\d{3}(?:\1\d{3})*(?:(?!\1)[.,]\d*)?$/

/** What somebody typed or pasted as money, such as "1250.50"; empty for an empty text, nothing for what is no amount. */
export function readAmount(typed: string, { decimals = 2, sign = '￥' }: AmountRules = {}): string | undefined {
  const text = toPlain(typed).trim().replace(signs[sign], '').trim()
  if (text === '') return ''
  const [, parting] = (/^\d*\.\d*$/.test(text) ? undefined : parted.exec(text)) ?? []
  // A comma that parts no thousands is a decimal point.
  const decimal = (parting ? text.replaceAll(parting, '') : text).replace(',', '.')
  if (!/^\d*\.?\d*$/.test(decimal)) return undefined
  const [whole = '', fraction = ''] = decimal.split('.')
  const kept = fraction.slice(0, decimals)
  // A point alone is the beginning of an amount.
  if (!whole && !fraction) return ''
  return (whole.replace(/^0+(?=\d)/, '') || '0') + (kept && `.${kept}`)
}

/** While it is typed. Behind a comma nobody knows yet whether it parts thousands. */
export const dropSurplus = (typed: string, { decimals = 2 }: AmountRules = {}) =>
  typed.replace(new RegExp(`([.。]\\d{${decimals}})\\d+(?![\\d.,])`), '$1')
