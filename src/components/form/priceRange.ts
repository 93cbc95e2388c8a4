import { amountFault, invalidAmount } from './readAmount'

/** Swaps the prices if they are reversed. An empty price means no limit. */
export const orderRange = (lowest: string, highest: string): [lowest: string, highest: string] =>
  lowest && highest && Number(lowest) > Number(highest) ? [highest, lowest] : [lowest, highest]

/**
 * Returns the error message for a price range, or "". `some`: at least one price is required. `rising`: the highest price
 * must be above the lowest.
 */
export function findRangeFault(needs: 'some' | 'rising', lowest: string, highest: string): string {
  if ([lowest, highest].includes(invalidAmount)) return amountFault
  if (needs === 'some') return lowest || highest ? '' : '请输入价格'
  return Number(lowest) > 0 && Number(highest) > 0 && Number(lowest) >= Number(highest) ? '请设置正确的价格区间' : ''
}
