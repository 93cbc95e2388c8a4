import { amountFault, unreadable } from './readAmount'

/** Two ends as their fields hand them on, the right way round. An empty one leaves its side open. */
export const orderRange = (lowest: string, highest: string): [lowest: string, highest: string] =>
  lowest && highest && Number(lowest) > Number(highest) ? [highest, lowest] : [lowest, highest]

/** What to tell a user who asks by a range alone: `some` price is needed, or a `rising` range, which is not turned round for them. Empty when it can be asked for. */
export function findRangeFault(needs: 'some' | 'rising', lowest: string, highest: string): string {
  if ([lowest, highest].includes(unreadable)) return amountFault
  if (needs === 'some') return lowest || highest ? '' : '请输入价格'
  return Number(lowest) > 0 && Number(highest) > 0 && Number(lowest) >= Number(highest) ? '请设置正确的价格区间' : ''
}
