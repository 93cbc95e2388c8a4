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
  /** Null or absent when there are none. */
  cardCabinet?: AuctionListItem[] | null
  total?: number
}

/** Says where to search when nothing else does. Goes into the caller's own record, so that later pages and a saved search ask for the same. */
export function addAuctionTypes<Search extends Partial<AuctionSearchBody>>(search: Search): Search {
  const { searchAuctionType, isSearchEbay, onlyShowShop, wareconfigIds } = search
  if (!searchAuctionType && !isSearchEbay && !onlyShowShop && !wareconfigIds) search.searchAuctionType = getSearchAuctionTypes()
  return search
}

const hour = 3_600_000

/** Who has won is known only from what was read after the end: each auction says when that was. Far from its end it doesn't matter: what has not changed stays the same record. */
export function dateAuctions(found: AuctionListItem | readonly AuctionListItem[] | AuctionPage, readAt: number) {
  const auctions = [(found as AuctionPage).cardCabinet ?? found].flat() as AuctionListItem[]
  for (const auction of auctions) {
    if (!auction?.auctionEnd) continue
    const end = auction.auctionEnd * 1000 - getMeasuredTimeOffset()
    if (readAt > end - hour) auction.readAt = Math.min(readAt, end + hour)
  }
}

const auctionSearch = { hideLoading: true, date: dateAuctions, from: (search: AuctionSearchBody) => ({ data: addAuctionTypes(search) }) }

export const auctionApi = {
  // One auction
  getAuctionDetail: get<{ /** The `auctionItemId`. */ auctionId: number }, AuctionDetail>('/api/v2/auction/detail', {
    hideLoading: true,
    date: dateAuctions,
  }),
  getAuctionPrice: get<{ auctionItemId: number }, AuctionPrice>('/api/v2/auction/price', { hideLoading: true }),
  getAuctionRecord: get<{ auctionItemId: number; pageNumber: number; pageSize: number }, AuctionRecordPage>('/api/v2/auction/record', {
    hideLoading: true,
  }),
  /** After code 500 read the price again: it has probably moved. */
  auctionNewBid: post<NewBidRequest, BidResult>('/api/v2/auction/newBid', { hideLoading: true }),
  /** Saves the user's own estimate, which the detail then returns. `price`: yuan, as typed. */
  setAuctionComment: post<{ auctionItemId: number; commentInfo: { price: string } }>('/api/v2/auction/comment', { hideLoading: true }),
  /** Draws the red packet. `amount`: fen; absent when there was none to draw. */
  getAuctionRedpack: post<{ auctionItemId: number }, { amount?: number }>('/api/v2/auction/redpack', { hideLoading: true }),
  searchAuctionItemLike: post<{ auctionItemId: number }, { item?: SimilarAuction[] | null }>('/search/searchAuctionItemLike', {
    hideLoading: true,
  }),
  detailByCabinetId: get<{ cabinetId: number }, { auctionItemId: number }>('/api/v2/auction/detailByCabinetId'),

  // Deposit
  getMarginBalance: get<void, MarginBalance>('/api/v2/auction/marginBalance', { hideLoading: true }),
  /** Takes the auction's deposit out of the deposit balance. */
  payMargin: post<{ auctionItemId: number }>('/api/v2/auction/payMargin', { hideLoading: true }),

  // Searches resolve with code 500 when there was no reply, so that lists can offer to try again
  searchAuctionItem: post<AuctionSearchBody, AuctionPage>('/search/searchAuctionItem', auctionSearch),
  /** Finds what fits the user's preferences. */
  searchAuctionItemV2: post<AuctionSearchBody, AuctionPage>('/search/searchAuctionItemV2', auctionSearch),

  // The signed-in user's auctions
  getAuctionList: get<AuctionListQuery, AuctionListItem[]>('/api/v2/auction/list', { hideLoading: true, date: dateAuctions }),
  favoriteAuction: post<FavouriteAuctionQuery, AuctionPage>('/search/favoriteAllAuction', { hideLoading: true, date: dateAuctions }),
  getAuctionTotalCountList: post<Record<string, never>, AuctionUnreadCounts>('/api/v2/auction/totalCountList', { hideLoading: true }),

  getAgentUserList: get<AgentUserQuery, { data?: AgentUser[] | null }>('/api/v2/agentUserList', { hideLoading: true }),
}
