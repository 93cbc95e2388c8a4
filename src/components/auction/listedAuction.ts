import type { Moves } from '@/platform/pages'
import { auctionApi, type AuctionListItem } from '@/serve/auction'
import type { LoadOptions } from '@/serve/operation'
import { getAuctionTypeName, isOtherAuctionType } from '@/utils/auctionTypes'
import { picturesOf, thumbnail } from '@/utils/images'
import { getUsdPrice } from '@/utils/money'
import type { AuctionChange } from './priceChange'
import { isDecided } from './rules'

/** An auction in a list. While its page is open, changes there update the row. */
export type ListedAuction = AuctionListItem

/** Loads an auction that is missing from a refreshed list. An auction with a final result needs no request. */
export const findAuction = (row: ListedAuction, loadOptions: LoadOptions) =>
  isDecided(row) ? undefined : auctionApi.getAuctionDetail({ auctionId: row.auctionItemId }, loadOptions)

/** Changes the row with this `auctionItemId`, wherever it is in the list by then. Paged lists provide it as `update`. */
export type UpdateAuction = (auctionItemId: number, change: (row: ListedAuction) => void) => void

export const pictureOf = ({ imgs }: Pick<AuctionListItem, 'imgs'>) => thumbnail(picturesOf(imgs)[0])

/**
 * A late bid may have extended a delay auction since the list was loaded: it counts as over only once its result has loaded.
 * Auctions of outside houses count as over only in lists of their own (`isOutsideList`).
 */
export const isKnownToBeOver = (row: ListedAuction, isOver: boolean, isOutsideList = false) =>
  isOver && (isOutsideList || !isOtherAuctionType(row)) && (getAuctionTypeName(row) !== 'delay' || isDecided(row))

/** Returns "2026-12-20 20:00". Uses no date library: it is too large for the first page. */
export const endText = ({ auctionEnd }: Pick<AuctionListItem, 'auctionEnd'>) =>
  new Date(auctionEnd * 1000).toLocaleString('sv-SE').slice(0, 16)

/** Copies a change into a row. Amounts and counts of 0 mean "unknown" and are skipped. */
export function applyChange(row: ListedAuction, change: Partial<AuctionChange>) {
  const { price, usdPrice, lastBidPrice, currBidIndex, bidAddCnt, isMeWinner, auctionEnd, orderStatus, readAt } = change
  // A new price in yuan makes the old price in dollars invalid.
  if (price && (usdPrice || price !== row.price)) row.usdPrice = usdPrice
  if (price) row.price = price
  if (lastBidPrice) row.lastBidPrice = lastBidPrice
  if (currBidIndex) row.currBidIndex = currBidIndex
  if (bidAddCnt) row.bidAddCnt = bidAddCnt
  if (isMeWinner !== undefined) row.isMeWinner = isMeWinner
  if (auctionEnd) row.auctionEnd = auctionEnd
  if (orderStatus !== undefined) row.orderStatus = orderStatus
  if (readAt) row.readAt = readAt
}

interface OpenOptions {
  update?: UpdateAuction
  /** Hides the bid records. */
  noShowRecord?: boolean
  /** Opens the page for outside auction houses. */
  isOutside?: boolean
}

/** Opens the auction's page, whose events keep the row up to date. */
export function openAuction(
  page: Moves,
  row: ListedAuction,
  { update = (_, change) => change(row), noShowRecord, isOutside = isOtherAuctionType(row) }: OpenOptions = {},
) {
  const { auctionItemId, price } = row
  const events = {
    newAuctionItem: (change: AuctionChange) => update(auctionItemId, (known) => applyChange(known, change)),
    isEditCollect: ({ isFavorite }: { isFavorite: boolean }) => update(auctionItemId, (known) => (known.isFavorite = isFavorite)),
  }
  if (isOutside) void page.open('/pages/appHome/ebay/ebayAuction', { auctionItemId, usdPrice: getUsdPrice(row), price }, { events })
  else
    void page.open(
      '/pages/auction/index',
      { auctionItemId, ...(noShowRecord === undefined ? {} : { noShowRecord: noShowRecord ? '1' : '0' }) },
      { events },
    )
}
