import type { CardChoices } from './card'
import type { ListedPerson, UserWarehouse } from './user'

// All times are Unix seconds.

/** An auction in searches and lists. */
export interface AuctionListItem {
  auctionItemId: number
  /** The card's id in its owner's cabinet, used for favourites and feedback. */
  cabinetId: number
  title: string
  /** Object keys or URLs, comma-separated; the first is the cover. */
  imgs: string
  /** Yuan. The current price, or the final price after the end. */
  price: number
  /** US dollars; 0 or absent when the backend has none. */
  usdPrice?: number
  /** Yuan for one US dollar, for this auction. */
  usdRate?: number | string | null
  /** The signed-in user's own highest bid in yuan; "0" without one. */
  lastBidPrice?: number | string
  /** The signed-in user has the highest bid. */
  isMeWinner?: boolean
  /** Number of bids. */
  currBidIndex: number
  auctionStart?: number
  /** Includes all extensions. */
  auctionEnd: number
  /** A delay auction's end before any extension. */
  rawTimeEnd?: number
  /** Number of extensions of a delay auction; absent when there was none. */
  bidAddCnt?: number
  /** 1 delay auction, 10 eBay, 15 ALT, 16 Goldin; other values up to 9, or none: an ordinary auction. Read it with `getAuctionTypeName`. */
  isDelayAuctionType?: number | string | null
  /** Sold by a merchant directly, not through the platform and its broker. */
  isSelfSupport?: boolean
  isFavorite?: boolean
  subType?: number
  /** A `SaleStatus`. */
  orderStatus?: number
  /** Set by the client: time of the request in ms of the device's clock. Only data requested after the end tell the result. */
  readAt?: number
  /** 1 = up for auction again. */
  isReAuction?: number
  /** The card's owner. */
  userId?: number
  itemOwnerNickName?: string
  /** Only in the signed-in user's own lists: number of won auctions that wait for payment, the same in every row. */
  totalUnPay?: number
  /** The auction's page at the external auction house. */
  ebayItemUrl?: string
  /** Estimated value in yuan. */
  aiPrice?: number
  aiPriceMin?: number
  aiPriceMax?: number
}

export interface SimilarAuction extends AuctionListItem {
  /** Yuan. */
  finalPrice: number
  /** Same as `isFavorite` in other records. */
  isLike?: boolean
}

export interface AuctionDetail extends AuctionListItem {
  /** For the signed-in user: 0 or absent = may bid, 1 = has to pay the deposit first, 2 = credit score too low to bid. */
  isNeedPayMargin?: number
  /** The deposit in yuan. */
  minMargin?: number
  /** Users with a higher credit score bid without a deposit. */
  minCredit?: number
  /** Fen; absent until the user draws the red packet. */
  redpackAmount?: number
  /** Available red packets. `limitBig`: largest amount in fen. */
  auctionActivity?: { limitBig?: number }[] | null
  /** The broker who runs the auction. */
  agentId?: number
  agentUserInfo?: AuctionAgent | null
  warehouse?: UserWarehouse | null
  /** For `configApi.getShipRuleDetail`; absent when the platform's own shipping fees apply. */
  shipRuleGroupId?: number
  /** JSON text of `CardExtras`. */
  cardJsonData?: string
  /** The signed-in user's own estimate, in yuan. */
  commentInfo?: { price?: number | string } | null
}

export interface AuctionAgent extends ListedPerson {
  credit?: number
}

/** The price as the signed-in user sees it: returned by `getAuctionPrice` and after a bid, and pushed over the price socket. */
export interface AuctionPrice {
  /** Yuan; 0 or absent while nobody has bid. */
  currentPrice?: number
  usdPrice?: number
  /** Number of bids. */
  bidIndex?: number
  auctionEnd?: number
  /** A delay auction's end before any extension. */
  rawTimeEnd?: number
  /** Number of extensions. */
  bidAddCnt?: number
  /** The signed-in user has the highest bid. */
  isMeWinner?: boolean
  /** The signed-in user's own highest bid in yuan; "0" without one. */
  lastBidPrice?: number | string
  /** The next valid bids in yuan, lowest first. */
  nextMinPrice?: number[]
}

export interface NewBidRequest {
  auctionItemId: number
  /** Yuan. The user's maximum: the backend bids only as much as is needed to lead. */
  newBidPrice: number
  /** The device's clock in ms, without correction. Not sent for auctions of external houses. */
  timestamp?: number
}

export interface BidResult extends AuctionPrice {
  /** A message to show to the bidder. */
  message?: string
}

/** Messages from the client over the price socket: 1 subscribes, 9 is the heartbeat. */
export type AuctionSocketMessage = { type: 1; data: { token: string; auctionItemIds: number[] } } | { type: 9 }

/** A message from the price socket. Ignore messages of `type` 10. */
export interface AuctionPricePush extends AuctionPrice {
  type?: number
}

export interface AuctionBidRecord {
  id: number
  nickName: string
  /** Absent or 0 means 10. */
  credit?: number
  bidTime: number
  /** Yuan. */
  bidPrice: number
  /** Bid automatically by the backend, up to the user's maximum. */
  isProxyBid?: boolean
}

export interface AuctionRecordPage {
  recordList?: AuctionBidRecord[] | null
  /** Number of users who have bid. */
  totalBidUserCnt?: number
}

/** Values for `orderStatus` in searches. */
export const AuctionPhase = { running: '1', ended: '2', sold: '3' } as const

export interface AuctionSearchBody extends CardChoices {
  page: number
  pageSize: number
  /** The home feed sends a list with the names of the chosen preferences. */
  keyword?: string | string[]
  /** An `AuctionPhase`. */
  orderStatus?: string
  sortType?: 'final_price' | 'auction_end' | 'auction_start' | 'bid_cnt'
  ascSort?: 'asc' | 'desc'
  /** 1 = auctions that end today, 2 = the user's own consignments. */
  searchType?: number
  /** The page that sends the search; `fromType` is its tab. */
  fromPage?: 'home' | 'search' | 'homePage' | 'sendAuction'
  fromType?: number
  /** Server time when the first page was loaded. Later pages repeat it, so that rows don't move between pages. */
  timestamp?: number
  /** Ids of brokers whose auctions the user hides, comma-separated. */
  blackAgentIds?: string
  /** Yuan. */
  priceMin?: number
  priceMax?: number
  aiPriceMin?: number
  aiPriceMax?: number
  /** Chinese names of the sports, comma-separated. */
  cardType?: string
  /** Ids of the sports, comma-separated. */
  sportIds?: string
  /** 0 the platform's own sales, 1 those of merchants. */
  onlyShowShop?: number
  /** Ids of the warehouses that store the cards. */
  wareconfigIds?: number[]
  /** Values of `isDelayAuctionType`. Filled in by `addAuctionTypes` when no other field limits where to search. */
  searchAuctionType?: number[]
  /** 10 = only auctions of external houses. */
  isSearchEbay?: number
  isDelayAuctionType?: number
  delayauction?: number
  notFilterType?: boolean
  /** Only auctions of this broker. */
  agentId?: number
  /** Filters consignments: 1 the user's own cards, 2 other users' cards. */
  checkOwnerSelf?: 1 | 2
  hideLoading?: boolean
}

export interface AuctionListQuery {
  pageNumber: number
  /** Same as `pageNumber`. */
  page?: number
  pageSize: number
  /** 1 running, 2 ended. */
  isAuctionEnd: 1 | 2
  /** 0 auctions that the user has bid on, 2 cards that the user has consigned. */
  listType: 0 | 2
  /** Server time when the first page was loaded; later pages repeat it. */
  timestamp: number
  keyword?: string
  /** 10 = only consignments to eBay. */
  isDelayAuctionType?: number
  /** Filters consignments: 1 the user's own cards, 2 other users' cards. */
  checkOwnerSelf?: 1 | 2
}

export interface FavouriteAuctionQuery extends CardChoices {
  page: number
  pageSize: number
  /** An `AuctionPhase`. */
  orderStatus: '1' | '2'
  sortType?: AuctionSearchBody['sortType']
  ascSort?: 'asc' | 'desc'
  keyword?: string
  /** Yuan. */
  priceMin?: number
  priceMax?: number
}

/** Deposits in fen. */
export interface MarginBalance {
  /** Deposit for bidding. */
  marginBalance?: number
  /** Deposit for taking offers. */
  marginOffer?: number
}

export interface AuctionUnreadCounts {
  /** The user's consignments that have ended. */
  endAuctionTotalCount?: number
  /** The user's consignments that are running. */
  onlineAuctionTotalCount?: number
  /** Won auctions that wait for payment. */
  unPayTotalCount?: number
  unReceiptCount?: number
  unShipCount?: number
  /** Offers that the user has made. */
  currentMyOfferCount?: number
  /** Offers that the user has received. */
  currentToOfferCount?: number
  /** Running auctions that the user has bid on. */
  currentJoinAuction?: number
}

/** A broker who accepts cards for auction. */
export interface AgentUser {
  userId: number
  nickName?: string
  /** Object key or URL. */
  avatarOss?: string
  /** 1 to 5. */
  agentLevel?: number
  /** Contains the carrier's name: use `stripCarrierName` before showing it. */
  ipRegion?: string
  /** Number of followers. */
  follows?: number
  /** Number of auctions so far. When absent, use `totalAuctionCount`. */
  auctionNum?: number
  totalAuctionCount?: number
  /** Number of running auctions. When absent, use `inProgressAuctionCount`. */
  onlineAuctionNum?: number
  inProgressAuctionCount?: number
}

export interface AgentUserQuery {
  pageNumber: number
  /** Same as `pageNumber`. */
  page?: number
  pageSize: number
  hideLoading?: boolean
}
