import { getSearchAuctionTypes } from '@/utils/auctionTypes'
import { getMeasuredTimeOffset } from '@/utils/clock'
import { get, post } from './operation'
import type {
  AgentUser,
  AgentUserQuery,
  AuctionDetail,
  AuctionListItem,
  AuctionListQuery,
  AuctionPrice,
  AuctionRecordPage,
  AuctionSearchBody,
  AuctionUnreadCounts,
  BidResult,
  FavouriteAuctionQuery,
  MarginBalance,
  NewBidRequest,
  SimilarAuction,
} from './records/auction'

export type * from './records/auction'

interface AuctionPage {
  /** Null or absent when nothing was found. */
  cardCabinet?: AuctionListItem[] | null
  total?: number
}

/**
 * Adds the default auction types to a search that doesn't limit where to search.
 * Changes the caller's record, so that later pages and a saved search use the same types.
 */
export function addAuctionTypes<Search extends Partial<AuctionSearchBody>>(search: Search): Search {
  const { searchAuctionType, isSearchEbay, onlyShowShop, wareconfigIds } = search
  if (!searchAuctionType && !isSearchEbay && !onlyShowShop && !wareconfigIds) search.searchAuctionType = getSearchAuctionTypes()
  return search
}

/** Some backends omit a 0 or send numbers as text, and the text "0" would count as true. */
const numberFields = [
  'currBidIndex',
  'rawTimeEnd',
  'bidAddCnt',
  'orderStatus',
  'isReAuction',
  'isNeedPayMargin',
  'shipRuleGroupId',
] as const satisfies (keyof AuctionDetail)[]

const hour = 3_600_000

/**
 * Converts the number fields of auctions, and adds the request's time as `readAt`: only data requested after the end tell who won.
 * `readAt` is absent until one hour before the end and stops at one hour after the end, so that unchanged auctions stay equal records.
 */
export function completeAuctions(found: AuctionListItem | readonly AuctionListItem[] | AuctionPage, readAt: number) {
  const auctions = [(found as AuctionPage).cardCabinet ?? found].flat() as AuctionDetail[]
  for (const auction of auctions) {
    if (!auction?.auctionEnd) continue
    for (const name of numberFields) auction[name] = Number(auction[name] ?? 0)
    const end = auction.auctionEnd * 1000 - getMeasuredTimeOffset()
    if (readAt > end - hour) auction.readAt = Math.min(readAt, end + hour)
  }
}

const auctionSearch = {
  hideLoading: true,
  completeWithTime: completeAuctions,
  from: (search: AuctionSearchBody) => ({ data: addAuctionTypes(search) }),
}

export const auctionApi = {
  // One auction
  getAuctionDetail: get<
    {
      /** The `auctionItemId`. */
      auctionId: number
    },
    AuctionDetail
  >('/api/v2/auction/detail', {
    hideLoading: true,
    completeWithTime: completeAuctions,
  }),
  getAuctionPrice: get<{ auctionItemId: number }, AuctionPrice>('/api/v2/auction/price', { hideLoading: true }),
  getAuctionRecord: get<{ auctionItemId: number; pageNumber: number; pageSize: number }, AuctionRecordPage>('/api/v2/auction/record', {
    hideLoading: true,
  }),
  /** After code 500, read the price again: another bid has probably changed it. */
  auctionNewBid: post<NewBidRequest, BidResult>('/api/v2/auction/newBid', { hideLoading: true }),
  /** Saves the user's own estimate, returned by `getAuctionDetail` as `commentInfo`. `price`: yuan, as typed. */
  setAuctionComment: post<{ auctionItemId: number; commentInfo: { price: string } }>('/api/v2/auction/comment', { hideLoading: true }),
  /** Draws the red packet. `amount`: fen; absent when no red packet was left. */
  getAuctionRedpack: post<{ auctionItemId: number }, { amount?: number }>('/api/v2/auction/redpack', { hideLoading: true }),
  searchAuctionItemLike: post<{ auctionItemId: number }, { item?: SimilarAuction[] | null }>('/search/searchAuctionItemLike', {
    hideLoading: true,
  }),
  detailByCabinetId: get<{ cabinetId: number }, { auctionItemId: number }>('/api/v2/auction/detailByCabinetId'),

  // Deposit
  getMarginBalance: get<void, MarginBalance>('/api/v2/auction/marginBalance', { hideLoading: true }),
  /** Pays the auction's deposit from the deposit balance. */
  payMargin: post<{ auctionItemId: number }>('/api/v2/auction/payMargin', { hideLoading: true }),

  // Searches. Without a reply they resolve with code 500, so that lists can offer a retry.
  searchAuctionItem: post<AuctionSearchBody, AuctionPage>('/search/searchAuctionItem', auctionSearch),
  /** Finds auctions that match the user's preferences. */
  searchAuctionItemV2: post<AuctionSearchBody, AuctionPage>('/search/searchAuctionItemV2', auctionSearch),

  // The signed-in user's auctions
  getAuctionList: get<AuctionListQuery, AuctionListItem[]>('/api/v2/auction/list', {
    hideLoading: true,
    completeWithTime: completeAuctions,
  }),
  favoriteAuction: post<FavouriteAuctionQuery, AuctionPage>('/search/favoriteAllAuction', {
    hideLoading: true,
    completeWithTime: completeAuctions,
  }),
  getAuctionTotalCountList: post<Record<string, never>, AuctionUnreadCounts>('/api/v2/auction/totalCountList', { hideLoading: true }),

  getAgentUserList: get<AgentUserQuery, { data?: AgentUser[] | null }>('/api/v2/agentUserList', { hideLoading: true }),
}
