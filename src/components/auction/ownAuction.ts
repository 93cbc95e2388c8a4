import type { Moves } from '@/platform/pages'
import type { StateTone } from '@/look/StateTag.vue'
import { serverNow } from '@/utils/clock'
import { isOtherAuctionType } from '@/utils/auctionTypes'
import { getUsdPrice } from '@/utils/money'
import { openAuction, type ListedAuction, type UpdateAuction } from './listedAuction'
import { isDecided } from './rules'

// Auctions in the lists of who bids in them, or has consigned their cards.

const hour = 3600

export const hasStarted = ({ auctionStart = 0 }: ListedAuction, now = serverNow()) => now >= auctionStart * 1000

export interface StatusOptions {
  /** What is up again says so first. */
  showsAgain?: boolean
  /** Those that have not begun say so: at outside houses. */
  showsAnnounced?: boolean
}

const orderTexts: Record<number, string> = {
  [-1]: '异常单',
  [-2]: '异常单已处理',
  1: '待付款',
  2: '待发货',
  3: '待确认收货',
  4: '订单完成',
  41: '订单完成未完成支付',
}

/** What has become of a consigned card; empty while its auction just runs. */
export function consignmentStatus(row: ListedAuction, { showsAgain, showsAnnounced }: StatusOptions = {}, now = serverNow()): string {
  const { isReAuction, orderStatus = 0, currBidIndex, auctionEnd } = row
  const sinceEnd = Math.floor(now / 1000) - auctionEnd
  if (isReAuction === 1 && showsAgain) return '重新上拍'
  if (orderStatus === 5) return currBidIndex === 0 ? '订单取消(流拍)' : '订单取消'
  if (orderStatus === -10) {
    const hours = Math.trunc(sinceEnd / hour)
    return hours <= 72 ? `${hours}小时超时未付款` : '超过72小时未付款'
  }
  if (orderStatus !== 0) return orderTexts[orderStatus] ?? ''
  if (showsAnnounced && !hasStarted(row, now)) return '预刊登'
  if (!isDecided(row)) return ''
  if (currBidIndex === 0) return '流拍'
  return sinceEnd > 120 * hour ? '超过未付款' : '未付款'
}

/** Whether the seller waits for others, or for nothing any more. */
export function consignmentTone({ orderStatus = 0 }: ListedAuction, status: string): StateTone {
  if (status === '预刊登' || status === '重新上拍') return 'wait'
  if (orderStatus <= 0) return 'bad'
  return orderStatus <= 3 ? 'wait' : 'over'
}

/** Opens the auction's page. What eBay mirrors opens there, also when the platform runs it. */
export function openOwnAuction(page: Moves, row: ListedAuction, update: UpdateAuction) {
  const { auctionItemId, price, ebayItemUrl } = row
  const isOutside = isOtherAuctionType(row) || Boolean(ebayItemUrl)
  if (isOutside && !hasStarted(row)) void page.open('/pages/appHome/ebay/ebayAuction', { auctionItemId, usdPrice: getUsdPrice(row), price, isPerSubmit: '1' })
  else openAuction(page, row, { update, isOutside })
}
