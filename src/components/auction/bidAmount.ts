/** The amount of a bid while it is entered: a string when typed, a number when chosen from a list or loaded. */
export type BidAmount = number | string

const maxNumberLength = 7
const maxTextLength = 10

/** Appends a key to the amount. Ignores keys that would make the amount invalid. */
export function pressKey(amount: BidAmount, key: string): BidAmount {
  const text = String(amount)
  const isFull = typeof amount === 'string' ? text.length >= maxTextLength : Number.isInteger(amount) && text.length >= maxNumberLength
  if (isFull || /\.\d{2}/.test(text)) return amount
  if (key === '.') return text.includes('.') ? amount : `${text}.`
  return text === '0' ? key : text + key
}

export const eraseKey = (amount: BidAmount): BidAmount => String(amount).slice(0, -1) || 0
