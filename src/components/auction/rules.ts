import type { StateTone } from '@/look/StateTag.vue'
import type { AuctionDetail, AuctionPrice } from '@/serve/auction'
import { SaleStatus } from '@/serve/records/order'
import { getAuctionTypeName } from '@/utils/auctionTypes'
import { getMeasuredTimeOffset, serverNow } from '@/utils/clock'

// What holds for an auction, whoever shows it: rows, pages and countdowns all ask here, so that they agree.

interface TypedAuction {
  isDelayAuctionType?: number | string | null
}

export interface AuctionTimes extends TypedAuction {
  /** With all extensions. */
  auctionEnd: number
  rawTimeEnd?: number
  /** The end that a page goes on showing until it is reached, although a later one is known. */
  heldEnd?: number
}

export type EndingAuction = Pick<AuctionDetail, 'auctionEnd' | 'orderStatus' | 'readAt'>

/** The last bids may still be on their way in when the end is reached, in ms. */
const lateBids = 1000

/** From then on a record says how the auction has ended. By the phone's clock in ms, as `readAt`. */
export const decisionTime = ({ auctionEnd }: Pick<EndingAuction, 'auctionEnd'>) => auctionEnd * 1000 + lateBids - getMeasuredTimeOffset()

/** Nothing moves any more, whatever the phone's clock says. */
export const isDecided = (auction: EndingAuction) =>
  auction.orderStatus === SaleStatus.removed || (auction.readAt ?? 0) >= decisionTime(auction)

const hasReached = (seconds: number, now: number) => now >= seconds * 1000

export const isAuctionOver = (auction: EndingAuction, now = serverNow()) => isDecided(auction) || hasReached(auction.auctionEnd, now)

const plannedEnd = (auction: AuctionTimes) =>
  auction.heldEnd || (getAuctionTypeName(auction) === 'delay' && auction.rawTimeEnd) || auction.auctionEnd

/** What to count down to: a delay auction runs to its planned end first, and from there to where late bids have moved it. */
export function countdownEnd(auction: AuctionTimes, now = serverNow()): number {
  const planned = plannedEnd(auction)
  return hasReached(planned, now) ? auction.auctionEnd : Math.min(planned, auction.auctionEnd)
}

/** Past its planned end, and still running or ended later than planned. */
export function isDelayed(auction: AuctionTimes, now = serverNow()): boolean {
  const planned = plannedEnd(auction)
  return getAuctionTypeName(auction) === 'delay' && auction.auctionEnd > planned && hasReached(planned, now)
}

/** "(延时2次)", "(未延时)", or nothing where ends don't move. */
export function describeDelay(auction: AuctionTimes & { bidAddCnt?: number }, now = serverNow()): string {
  if (auction.bidAddCnt) return `(延时${auction.bidAddCnt}次)`
  if (isDelayed(auction, now)) return '(延时1次)'
  return getAuctionTypeName(auction) === 'delay' ? '(未延时)' : ''
}

export type AuctionBadgeName = 'official' | 'officialDelay' | 'merchant' | 'merchantDelay' | 'ebay' | 'alt' | 'goldin'

/** Who runs the auction. */
export function auctionBadge(auction: TypedAuction & { isSelfSupport?: boolean }): AuctionBadgeName | undefined {
  const type = getAuctionTypeName(auction)
  if (type === 'ebay' || type === 'alt' || type === 'goldin') return type
  if (type === 'delay') return auction.isSelfSupport ? 'merchantDelay' : 'officialDelay'
  if (type) return auction.isSelfSupport ? 'merchant' : 'official'
  return undefined
}

/**
 * Where the signed-in user stands.
 * - `none`: they have not bid
 * - `awaited`: time is up, and nothing was read since: who has won is asked, not computed
 * - `toPay`, `won`: the order waits for their money, or has gone on
 * - `overdue`, `cancelled`: they had won, and nothing came of it
 * - `removed`: taken down; nobody has won
 */
export type Standing = 'none' | 'leading' | 'outbid' | 'awaited' | 'toPay' | 'won' | 'overdue' | 'cancelled' | 'lost' | 'removed'

export type BidAuction = EndingAuction & Pick<AuctionPrice, 'lastBidPrice' | 'isMeWinner'>

const winsByStatus: Record<number, Standing> = {
  [SaleStatus.open]: 'toPay',
  [SaleStatus.unpaid]: 'toPay',
  [SaleStatus.cancelled]: 'cancelled',
  [SaleStatus.overdue]: 'overdue',
}

export function bidStanding(auction: BidAuction, now = serverNow()): Standing {
  const { lastBidPrice, isMeWinner, orderStatus = SaleStatus.open } = auction
  if (!isMeWinner && !Number(lastBidPrice)) return 'none'
  if (orderStatus === SaleStatus.removed) return 'removed'
  if (!isAuctionOver(auction, now)) return isMeWinner ? 'leading' : 'outbid'
  if (!isDecided(auction)) return 'awaited'
  return isMeWinner ? (winsByStatus[orderStatus] ?? 'won') : 'lost'
}

interface StandingWords {
  text: string
  tone: StateTone
  /** Of the price. */
  colour?: 'leading' | 'outbid'
}

export const standingWords: Record<Standing, StandingWords | undefined> = {
  none: undefined,
  leading: { text: '您领先', tone: 'go', colour: 'leading' },
  outbid: { text: '已被超过', tone: 'bad', colour: 'outbid' },
  awaited: { text: '等待结果', tone: 'wait' },
  toPay: { text: '您已中标', tone: 'go', colour: 'leading' },
  won: { text: '您已中标', tone: 'over', colour: 'leading' },
  overdue: { text: '超时未付款', tone: 'bad' },
  cancelled: { text: '订单已取消', tone: 'over' },
  lost: { text: '未中标', tone: 'over', colour: 'outbid' },
  removed: { text: '已下架', tone: 'over' },
}
