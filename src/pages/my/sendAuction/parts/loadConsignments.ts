import { auctionApi, type AuctionListItem } from '@/serve/auction'
import type { LoadOptions, Loaded } from '@/serve/operation'
import { AuctionPhase } from '@/serve/records/auction'

/** Whose cards to show. 0: everybody's, 1: the user's own, 2: other people's. */
export type Owner = 0 | 1 | 2

interface ConsignmentQuery {
  page: number
  pageSize: number
  /** Server time of the first page, in ms. */
  since: number
  running: boolean
  ebay: boolean
  keyword: string
  owner: Owner
}

export type Consignments = AuctionListItem[] | { cardCabinet?: AuctionListItem[] | null }

/** Loads the cards that the user has consigned. A keyword needs another operation with its own parameters. */
export function loadConsignments(
  { page, pageSize, since, running, ebay, keyword, owner }: ConsignmentQuery,
  loadOptions: LoadOptions,
): Loaded<Consignments> {
  const params = {
    page,
    pageSize,
    timestamp: Math.floor(since / 1000),
    ...(owner && { checkOwnerSelf: owner }),
    ...(ebay && { isDelayAuctionType: 10 }),
  }
  if (!keyword) return auctionApi.getAuctionList({ ...params, pageNumber: page, isAuctionEnd: running ? 1 : 2, listType: 2 }, loadOptions)
  return auctionApi.searchAuctionItem(
    {
      ...params,
      keyword,
      fromPage: 'sendAuction',
      fromType: running ? 1 : 2,
      ascSort: running ? 'asc' : 'desc',
      searchType: 2,
      orderStatus: running ? AuctionPhase.running : AuctionPhase.ended,
      sortType: 'auction_end',
      ...(ebay && { delayauction: 10, isSearchEbay: 10 }),
    },
    loadOptions,
  )
}
