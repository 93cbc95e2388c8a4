import type { StateTone } from '@/look/StateTag.vue'
import type { AuctionDetail, AuctionPrice } from '@/serve/auction'
import { SaleStatus } from '@/serve/records/order'
import { getAuctionTypeName } from '@/utils/auctionTypes'
import { getMeasuredTimeOffset, serverNow } from '@/utils/clock'

// Rules shared by all views of auctions, so that rows, pages and countdowns agree.

interface TypedAuction {
  isDelayAuctionType?: number | string | null
}

export interface AuctionTimes extends TypedAuction {
  /** Unix seconds, including all extensions. */
  auctionEnd: number
  /** The planned end, without extensions. */
  rawTimeEnd?: number
  /** For outside auctions: the end as last loaded. The countdown runs to it first, even after a later end was pushed. */
  loadedEnd?: number
}

export type EndingAuction = Pick<AuctionDetail, 'auctionEnd' | 'orderStatus' | 'readAt'>

/** Bids sent just before the end may arrive this many ms after it. */
const lateBidGraceMs = 1000

/** Time in ms, by the phone's clock like `readAt`, from which on a loaded auction contains the final result. */
export const decisionTime = ({ auctionEnd }: Pick<EndingAuction, 'auctionEnd'>) =>
  auctionEnd * 1000 + lateBidGraceMs - getMeasuredTimeOffset()

/** True when the result is final, whatever the phone's clock says. */
export const isDecided = (auction: EndingAuction) =>
  auction.orderStatus === SaleStatus.removed || (auction.readAt ?? 0) >= decisionTime(auction)

const hasReached = (seconds: number, now: number) => now >= seconds * 1000

export const isAuctionOver = (auction: EndingAuction, now = serverNow()) => isDecided(auction) || hasReached(auction.auctionEnd, now)

const plannedEnd = (auction: AuctionTimes) =>
  auction.loadedEnd || (getAuctionTypeName(auction) === 'delay' && auction.rawTimeEnd) || auction.auctionEnd

/** The end to count down to, in Unix seconds: first the planned end, then the extended one. */
export function countdownEnd(auction: AuctionTimes, now = serverNow()): number {
  const planned = plannedEnd(auction)
  return hasReached(planned, now) ? auction.auctionEnd : Math.min(planned, auction.auctionEnd)
}

/** True when the auction has run past its planned end. */
export function isDelayed(auction: AuctionTimes, now = serverNow()): boolean {
  const planned = plannedEnd(auction)
  return getAuctionTypeName(auction) === 'delay' && auction.auctionEnd > planned && hasReached(planned, now)
}

/** Returns "(延时2次)", "(未延时)", or "" for auctions that are never extended. */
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
 * The signed-in user's position in an auction.
 * - `none`: has not bid
 * - `awaited`: the auction is over, but its result has not been loaded since
 * - `toPay`: has won; the order is unpaid or not created yet
 * - `won`: has won and paid
 * - `overdue`, `cancelled`: had won, but did not pay in time, or the order was cancelled
 * - `removed`: the auction was taken down without a winner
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
  /** CSS class for the price. */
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
