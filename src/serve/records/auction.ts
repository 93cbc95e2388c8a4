import type { CardChoices } from './card'
import type { ListedPerson, UserWarehouse } from './user'

// All times are Unix seconds.

/** An auction as searches and lists return it. */
export interface AuctionListItem {
  auctionItemId: number
  /** The card in its owner's cabinet; favourites and feedback go by it. */
  cabinetId: number
  title: string
  /** Object keys or addresses, joined by commas; the first one stands for the auction. */
  imgs: string
  /** Yuan: the current price, the final one once ended. */
  price: number
  /** US dollars; 0 or absent when the backend has none. */
  usdPrice?: number
  /** Yuan for one US dollar, for this auction. */
  usdRate?: number | string | null
  /** The signed-in user's own highest bid in yuan; "0" without one. */
  lastBidPrice?: number | string
  /** The signed-in user leads. */
  isMeWinner?: boolean
  /** Number of bids. */
  currBidIndex: number
  auctionStart?: number
  /** With all extensions. */
  auctionEnd: number
  /** A delay auction's end before any extension. */
  rawTimeEnd?: number
  /** How many times a delay auction was extended; absent while it was not. */
  bidAddCnt?: number
  /** 1 delay, 10 eBay, 15 ALT, 16 Goldin; absent or up to 9 an ordinary one. Read it through `getAuctionTypeName`. */
  isDelayAuctionType?: number | string | null
  /** A merchant's own sale, not one through the platform and its broker. */
  isSelfSupport?: boolean
  isFavorite?: boolean
  subType?: number
  /** A `SaleStatus`. */
  orderStatus?: number
  /** Not the backend's word: when this was asked for, by the phone's clock in ms. What was asked for after the end says how it ended. */
  readAt?: number
  /** 1 = up for auction again. */
  isReAuction?: number
  /** The card's owner. */
  userId?: number
  itemOwnerNickName?: string
  /** In the signed-in user's own lists: how many won auctions wait for payment, the same on each row. */
  totalUnPay?: number
  /** The auction's page at its outside house. */
  ebayItemUrl?: string
  /** Estimated value in yuan. */
  aiPrice?: number
  aiPriceMin?: number
  aiPriceMax?: number
}

export interface SimilarAuction extends AuctionListItem {
  /** Yuan. */
  finalPrice: number
  /** The same as `isFavorite` elsewhere. */
  isLike?: boolean
}

export interface AuctionDetail extends AuctionListItem {
  /** The deposit of the signed-in user: 0 or absent may bid, 1 has to pay it first, 2 credit too low to bid. */
  isNeedPayMargin?: number
  /** The deposit in yuan. */
  minMargin?: number
  /** Users with more credit than this bid without a deposit. */
  minCredit?: number
  /** Fen; absent until the user has drawn the red packet. */
  redpackAmount?: number
  /** Red packets on offer. `limitBig`: the largest, in fen. */
  auctionActivity?: { limitBig?: number }[] | null
  /** The broker who runs the auction. */
  agentId?: number
  agentUserInfo?: AuctionAgent | null
  warehouse?: UserWarehouse | null
  /** For `configApi.getShipRuleDetail`; absent where the platform's own shipping fees hold. */
  shipRuleGroupId?: number
  /** JSON text; its `modelUrl` is the card's 3D model. */
  cardJsonData?: string
  /** The signed-in user's own estimate, in yuan. */
  commentInfo?: { price?: number | string } | null
}

export interface AuctionAgent extends ListedPerson {
  credit?: number
}

/** The price as one user sees it. Comes from `getAuctionPrice`, as the answer to a bid, and over the price socket. */
export interface AuctionPrice {
  /** Yuan; 0 or absent while nobody has bid. */
  currentPrice?: number
  usdPrice?: number
  /** Number of bids. */
  bidIndex?: number
  auctionEnd?: number
  /** A delay auction's end before any extension. */
  rawTimeEnd?: number
  /** How many times the end was moved. */
  bidAddCnt?: number
  /** The signed-in user leads. */
  isMeWinner?: boolean
  /** The signed-in user's own highest bid in yuan; "0" without one. */
  lastBidPrice?: number | string
  /** The next valid bids in yuan, lowest first. */
  nextMinPrice?: number[]
}

export interface NewBidRequest {
  auctionItemId: number
  /** Yuan: the most that the user would pay. The backend bids no more of it than it needs to lead. */
  newBidPrice: number
  /** The device's own clock in ms, uncorrected. Not sent for auctions of outside houses. */
  timestamp?: number
}

export interface BidResult extends AuctionPrice {
  /** A note for the bidder. */
  message?: string
}

/** What the client sends over the price socket: once to subscribe, then its heartbeat. */
export type AuctionSocketMessage = { type: 1; data: { /** The sign-in token. */ token: string; auctionItemIds: number[] } } | { type: 9 }

/** What the price socket sends. Ignore it when `type` is 10. */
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
  /** The backend bid for the user, up to their highest bid. */
  isProxyBid?: boolean
}

export interface AuctionRecordPage {
  recordList?: AuctionBidRecord[] | null
  /** How many users have bid. */
  totalBidUserCnt?: number
}

/** Which auctions a search finds. */
export const AuctionPhase = { running: '1', ended: '2', sold: '3' } as const

export interface AuctionSearchBody extends CardChoices {
  page: number
  pageSize: number
  /** The home feed sends a list: the names of the chosen preferences. */
  keyword?: string | string[]
  /** An `AuctionPhase`. */
  orderStatus?: string
  sortType?: 'final_price' | 'auction_end' | 'auction_start' | 'bid_cnt'
  ascSort?: 'asc' | 'desc'
  /** 1 = auctions that end today, 2 = the user's own consignments. */
  searchType?: number
  /** The page that asks, and its tab. */
  fromPage?: 'home' | 'search' | 'homePage' | 'sendAuction'
  fromType?: number
  /** Server time of the first page, repeated for the later ones, so that rows don't move between pages. */
  timestamp?: number
  /** Ids of brokers whose auctions the user hides, joined by commas. */
  blackAgentIds?: string
  /** Yuan. */
  priceMin?: number
  priceMax?: number
  aiPriceMin?: number
  aiPriceMax?: number
  /** Chinese names of the sports, joined by commas. */
  cardType?: string
  /** Ids of the sports, joined by commas. */
  sportIds?: string
  /** 0 the platform's own sales, 1 those of merchants. */
  onlyShowShop?: number
  /** Warehouses that the cards lie in. */
  wareconfigIds?: number[]
  /** Values of `isDelayAuctionType`. Filled in here when nothing else says where to search, and then stays in the record. */
  searchAuctionType?: number[]
  /** 10 = only auctions of outside houses. */
  isSearchEbay?: number
  isDelayAuctionType?: number
  delayauction?: number
  notFilterType?: boolean
  /** Only auctions of this broker. */
  agentId?: number
  /** Of the consignments: 1 the user's own cards, 2 those of others. */
  checkOwnerSelf?: 1 | 2
  hideLoading?: boolean
}

export interface AuctionListQuery {
  pageNumber: number
  /** The same number again. */
  page?: number
  pageSize: number
  /** 1 running, 2 ended. */
  isAuctionEnd: 1 | 2
  /** 0 auctions that the user has bid on, 2 cards that the user has consigned. */
  listType: 0 | 2
  /** Server time of the first page, repeated for the later ones. */
  timestamp: number
  keyword?: string
  /** 10 = only consignments to eBay. */
  isDelayAuctionType?: number
  /** Of the consignments: 1 the user's own cards, 2 those of others. */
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
  /** For bidding. */
  marginBalance?: number
  /** For taking offers. */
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
  /** Running auctions in which the user takes part. */
  currentJoinAuction?: number
}

/** A broker who takes cards for auction. */
export interface AgentUser {
  userId: number
  nickName?: string
  /** Object key or address. */
  avatarOss?: string
  /** 1 to 5. */
  agentLevel?: number
  /** With the carrier's name in it; `stripCarrierName` before it is shown. */
  ipRegion?: string
  /** How many users follow the broker. */
  follows?: number
  /** Auctions run so far; absent: `totalAuctionCount`. */
  auctionNum?: number
  totalAuctionCount?: number
  /** Auctions running now; absent: `inProgressAuctionCount`. */
  onlineAuctionNum?: number
  inProgressAuctionCount?: number
}

export interface AgentUserQuery {
  pageNumber: number
  /** The same number again. */
  page?: number
  pageSize: number
  hideLoading?: boolean
}
