import type { AuctionDetail, AuctionPrice } from '@/serve/auction'

// What only the page of one auction needs to know, here and at outside houses: what lists need too is in `rules.ts`.

/** Takes a newer price over into the auction. An extension counted once is never taken back by a record without a count. */
export function followPrice<Auction extends AuctionDetail>(
  auction: Auction,
  price: AuctionPrice,
  { withPlannedEnd = false } = {},
): Auction {
  const next = { ...auction }
  // Dollars belong to the yuan beside them.
  if (price.currentPrice && price.currentPrice !== next.price) Object.assign(next, { price: price.currentPrice, usdPrice: price.usdPrice })
  if (price.bidIndex) next.currBidIndex = price.bidIndex
  if (price.auctionEnd) next.auctionEnd = price.auctionEnd
  if (price.bidAddCnt) next.bidAddCnt = price.bidAddCnt
  if (withPlannedEnd && price.rawTimeEnd) next.rawTimeEnd = price.rawTimeEnd
  // A price that names the user's own bid says who leads, too: some backends leave out a "no".
  if (price.isMeWinner !== undefined || price.lastBidPrice) next.isMeWinner = Boolean(price.isMeWinner)
  if (price.lastBidPrice) next.lastBidPrice = price.lastBidPrice
  return next
}

/** A push says less than there is to know: whether the user still leads, or when a longer auction ends. */
export const leavesOpen = (price: AuctionPrice, { isMeWinner, bidAddCnt = 0 }: AuctionDetail) =>
  (isMeWinner === true && price.isMeWinner === undefined) || (!price.auctionEnd && (price.bidAddCnt ?? 0) > bidAddCnt)

/** What an auction page tells the page that opened it, by the event `newAuctionItem`, after every change. */
export interface AuctionChange {
  price?: number
  /** Missing: the price in dollars is not known. */
  usdPrice?: number
  auctionEnd: number
  currBidIndex?: number
  isMeWinner?: boolean
  lastBidPrice?: number | string
  /** 0 says nothing: keep the count that is known. */
  bidAddCnt: number
  orderStatus?: number
  readAt?: number
}

export const describeChange = (
  { auctionEnd, orderStatus, readAt, isMeWinner, lastBidPrice }: AuctionDetail,
  price: AuctionPrice,
): AuctionChange => ({
  price: price.currentPrice,
  usdPrice: price.usdPrice,
  auctionEnd,
  currBidIndex: price.bidIndex,
  isMeWinner,
  lastBidPrice,
  bidAddCnt: price.bidAddCnt ?? 0,
  orderStatus,
  readAt,
})

/** From an auction's last hour until both clocks have ended it, a wrong one misleads its user. `clocks`: their times in ms. */
export const doClocksMatter = ({ auctionEnd }: Pick<AuctionDetail, 'auctionEnd'>, clocks: readonly number[]) =>
  Math.min(...clocks) < auctionEnd * 1000 && Math.max(...clocks) >= (auctionEnd - 3600) * 1000
