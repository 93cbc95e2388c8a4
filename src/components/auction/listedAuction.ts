import type { Moves } from '@/platform/pages'
import { auctionApi, type AuctionListItem } from '@/serve/auction'
import type { LoadOptions } from '@/serve/operation'
import { getAuctionTypeName, isOtherAuctionType } from '@/utils/auctionTypes'
import { picturesOf, thumbnail } from '@/utils/images'
import { getUsdPrice } from '@/utils/money'
import type { AuctionChange } from './priceChange'
import { isDecided } from './rules'

/** An auction in a list. Its page keeps it current while it is open. */
export type ListedAuction = AuctionListItem

/** For lists: an auction that is no longer where it was, as it stands now. How it ended is final. */
export const findAuction = (row: ListedAuction, loadOptions: LoadOptions) =>
  isDecided(row) ? undefined : auctionApi.getAuctionDetail({ auctionId: row.auctionItemId }, loadOptions)

/** Changes a row by its `auctionItemId`, wherever it stands by then; the `update` of a paged list does. */
export type UpdateAuction = (auctionItemId: number, change: (row: ListedAuction) => void) => void

export const pictureOf = ({ imgs }: Pick<AuctionListItem, 'imgs'>) => thumbnail(picturesOf(imgs)[0])

/**
 * A late bid may have moved the end of a delay auction without the list knowing: it has ended only once that was read.
 * Of outside houses only a list of their own says that they ended.
 */
export const isKnownToBeOver = (row: ListedAuction, isOver: boolean, ofHouses = false) =>
  isOver && (ofHouses || !isOtherAuctionType(row)) && (getAuctionTypeName(row) !== 'delay' || isDecided(row))

/** "2026-12-20 20:00". The library for dates is too large for the first page. */
export const endText = ({ auctionEnd }: Pick<AuctionListItem, 'auctionEnd'>) =>
  new Date(auctionEnd * 1000).toLocaleString('sv-SE').slice(0, 16)

/** Amounts and counts of 0 say nothing; a lead that is lost does. */
export function followChange(row: ListedAuction, change: Partial<AuctionChange>) {
  const { price, usdPrice, lastBidPrice, currBidIndex, bidAddCnt, isMeWinner, auctionEnd, orderStatus, readAt } = change
  // Dollars belong to the yuan beside them: those of an earlier price go with it.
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
  /** Leaves out the bid records. */
  noShowRecord?: boolean
  /** Its page is that for outside houses. */
  isOutside?: boolean
}

/** Opens the auction's page; what it reports changes the row, so that the list is up to date when the user comes back. */
export function openAuction(
  page: Moves,
  row: ListedAuction,
  { update = (_, change) => change(row), noShowRecord, isOutside = isOtherAuctionType(row) }: OpenOptions = {},
) {
  const { auctionItemId, price } = row
  const events = {
    newAuctionItem: (change: AuctionChange) => update(auctionItemId, (known) => followChange(known, change)),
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
