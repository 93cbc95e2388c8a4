import type { Moves } from '@/platform/pages'
import type { StateTone } from '@/look/StateTag.vue'
import { SaleStatus } from '@/serve/records/order'
import { serverNow } from '@/utils/clock'
import { isOtherAuctionType } from '@/utils/auctionTypes'
import { getUsdPrice } from '@/utils/money'
import { openAuction, type ListedAuction, type UpdateAuction } from './listedAuction'
import { isDecided } from './rules'

// Auctions in which the user has bid, or for which they have consigned the card.

const hour = 3600

export const hasStarted = ({ auctionStart = 0 }: ListedAuction, now = serverNow()) => now >= auctionStart * 1000

export interface StatusOptions {
  /** Tags repeated auctions as such, before any other status. */
  tagsRepeated?: boolean
  /** Tags auctions that haven't started. For outside auction houses. */
  tagsUpcoming?: boolean
}

interface Tag {
  text: string
  tone: StateTone
}

const orderTags: Partial<Record<number, Tag>> = {
  [SaleStatus.irregular]: { text: '异常单', tone: 'bad' },
  [SaleStatus.irregularHandled]: { text: '异常单已处理', tone: 'bad' },
  [SaleStatus.unpaid]: { text: '待付款', tone: 'wait' },
  [SaleStatus.paid]: { text: '待发货', tone: 'wait' },
  [SaleStatus.shipped]: { text: '待确认收货', tone: 'wait' },
  [SaleStatus.done]: { text: '订单完成', tone: 'over' },
  [SaleStatus.doneUnsettled]: { text: '订单完成未完成支付', tone: 'over' },
  [SaleStatus.cancelled]: { text: '订单取消', tone: 'over' },
}

/** Returns the sale status of a consigned card; undefined while its auction is running normally. */
export function consignmentTag(row: ListedAuction, { tagsRepeated, tagsUpcoming }: StatusOptions = {}, now = serverNow()): Tag | undefined {
  const { isReAuction, orderStatus = SaleStatus.open, currBidIndex, auctionEnd } = row
  const sinceEnd = Math.floor(now / 1000) - auctionEnd
  if (isReAuction === 1 && tagsRepeated) return { text: '重新上拍', tone: 'wait' }
  if (orderStatus === SaleStatus.cancelled && currBidIndex === 0) return { text: '订单取消(流拍)', tone: 'over' }
  if (orderStatus === SaleStatus.overdue) {
    const hours = Math.trunc(sinceEnd / hour)
    return { text: hours <= 72 ? `${hours}小时超时未付款` : '超过72小时未付款', tone: 'bad' }
  }
  if (orderStatus !== SaleStatus.open) return orderTags[orderStatus]
  if (tagsUpcoming && !hasStarted(row, now)) return { text: '预刊登', tone: 'wait' }
  if (!isDecided(row)) return undefined
  if (currBidIndex === 0) return { text: '流拍', tone: 'bad' }
  return { text: sinceEnd > 120 * hour ? '超过未付款' : '未付款', tone: 'bad' }
}

/** Opens the auction's page. Auctions with an eBay listing open the page for outside houses, even the platform's own. */
export function openOwnAuction(page: Moves, row: ListedAuction, update: UpdateAuction) {
  const { auctionItemId, price, ebayItemUrl } = row
  const isOutside = isOtherAuctionType(row) || Boolean(ebayItemUrl)
  if (isOutside && !hasStarted(row))
    void page.open('/pages/appHome/ebay/ebayAuction', { auctionItemId, usdPrice: getUsdPrice(row), price, isPerSubmit: '1' })
  else openAuction(page, row, { update, isOutside })
}
