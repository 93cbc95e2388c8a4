import { multiplyRoundDown } from '@/utils/money'

const isNumber = (text: string) => text.trim() !== '' && Number.isFinite(Number(text))

/** Whole yuan, rounded down; an empty text where there is no number. */
export const wholeYuan = (text: string) => (isNumber(text) ? String(Math.max(0, Math.floor(Number(text)))) : '')

/** The same with cents. */
const exact = (text: string) => (isNumber(text) ? String(Math.max(0, Number(multiplyRoundDown(text, 1)))) : '')

/** Two ends as they were typed, the right way round and in whole yuan, or with cents. An empty one leaves its side open. */
export function orderRange(lowest: string, highest: string, withCents = false): [lowest: string, highest: string] {
  const tidy = withCents ? exact : wholeYuan
  const [low, high] = [tidy(lowest), tidy(highest)]
  return low && high && Number(low) > Number(high) ? [high, low] : [low, high]
}

/** What to tell a user who asks by a range alone: `some` price is needed, or a `rising` range, which is not turned round for them. Empty when it can be asked for. */
export function findRangeFault(needs: 'some' | 'rising', lowest: string, highest: string): string {
  if (needs === 'some') return lowest || highest ? '' : '请输入价格'
  return Number(lowest) > 0 && Number(highest) > 0 && Number(lowest) >= Number(highest) ? '请设置正确的价格区间' : ''
}
