import type { AuctionDetail, AuctionPrice } from '@/serve/auction'

// Rules for price changes on the pages of single auctions. Rules that lists need too are in `rules.ts`.

/** Returns the auction with a newer price. Values missing in the price, such as the number of extensions, are kept. */
export function applyPrice<Auction extends AuctionDetail>(auction: Auction, price: AuctionPrice, { withPlannedEnd = false } = {}): Auction {
  const next = { ...auction }
  // A new price in yuan makes the old price in dollars invalid.
  if (price.currentPrice && price.currentPrice !== next.price) Object.assign(next, { price: price.currentPrice, usdPrice: price.usdPrice })
  if (price.bidIndex) next.currBidIndex = price.bidIndex
  if (price.auctionEnd) next.auctionEnd = price.auctionEnd
  if (price.bidAddCnt) next.bidAddCnt = price.bidAddCnt
  if (withPlannedEnd && price.rawTimeEnd) next.rawTimeEnd = price.rawTimeEnd
  // Some backends omit `isMeWinner` when it is false. When `lastBidPrice` is there, a missing value means false.
  if (price.isMeWinner !== undefined || price.lastBidPrice) next.isMeWinner = Boolean(price.isMeWinner)
  if (price.lastBidPrice) next.lastBidPrice = price.lastBidPrice
  return next
}

/** True when a pushed price lacks data that must be loaded: whether the user still leads, or the end after an extension. */
export const isIncompletePrice = (price: AuctionPrice, { isMeWinner, bidAddCnt = 0 }: AuctionDetail) =>
  (isMeWinner === true && price.isMeWinner === undefined) || (!price.auctionEnd && (price.bidAddCnt ?? 0) > bidAddCnt)

/** Data of the event `newAuctionItem`, which an auction's page sends to its opener after every change. */
export interface AuctionChange {
  price?: number
  usdPrice?: number
  auctionEnd: number
  currBidIndex?: number
  isMeWinner?: boolean
  lastBidPrice?: number | string
  /** 0 means unknown: receivers keep their count. */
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

/** True from the last hour until both clocks have passed the end: meanwhile a wrong clock misleads the user. `clocks` in ms. */
export const isClockErrorRelevant = ({ auctionEnd }: Pick<AuctionDetail, 'auctionEnd'>, clocks: readonly number[]) =>
  Math.min(...clocks) < auctionEnd * 1000 && Math.max(...clocks) >= (auctionEnd - 3600) * 1000
