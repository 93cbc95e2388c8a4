import type { CabinetCardEntry, HeldCard } from './cabinet'
import type { CardChoices } from './card'

/** Whether a listed card takes offers, or only sells at its price. */
export const OfferType = { open: 0, fixed: 2 } as const
export type OfferType = (typeof OfferType)[keyof typeof OfferType]

/** Where a card is listed. */
export const ListedOn = { app: 1, ebay: 2, both: 3 } as const

/** Of a thread's latest row. Any other is a new offer, or the owner's refusal. */
export const BidStatus = {
  /** The owner waits for the buyer. */
  countered: 1,
  agreed: 2,
  /** Whoever made it waits for the other side. */
  offered: 3,
} as const

/** Of the latest words of both sides, in the lists of own offers. Any other waits for an answer. */
export const AnswerStatus = { accepted: 2, refused: 3 } as const

/** A card listed for offers. */
export interface OfferListing extends HeldCard {
  offerId: number
  cabinetId?: number
  /** The owner; lists may call it `userId`. */
  itemOwnerId?: number
  userId?: number
  /** Instead of `title` when there is none. */
  enTitle?: string
  /** Object keys or addresses, joined by commas, the front first; empty: `img`. */
  imgs?: string
  img?: string
  /** Price to buy it at once on eBay, in US dollars, like `rmbPrice` here; lists spell it `eBayRmbPrice`. */
  ebayRmbPrice?: number
  eBayRmbPrice?: number
  /** An `OfferType`, like `ebayOfferType`. */
  offerType?: number
  /** Yuan: offers below are refused by themselves, above `instantRmbPrice` accepted. */
  refuseRmbPrice?: number
  instantRmbPrice?: number
  /** The same in fen. */
  refuseRmbPriceFen?: number
  instantRmbPriceFen?: number
  /** The same three for eBay, in US dollars. */
  ebayOfferType?: number
  ebayRefuseRmbPrice?: number
  ebayInstantRmbPrice?: number
  /** A `ListedOn`. */
  listFlag?: number
  /** Until when it is listed; lists call it `onSaleExpireTs`. */
  expirationAt?: string
  /** A `SaleStatus`. */
  orderStatus?: number
  orderNo?: string
  /** Who bought it. */
  winnerUserId?: number
  /** Yuan. */
  finalPrice?: number
  /** Number of offers. */
  bidCnt?: number
  /** Above 0: the listing may be shared. */
  status?: number
  /** Above 0: the card lies in the transfer warehouse. */
  wareHousingId?: number
  authenticNumber?: string | number
  ebayItemId?: string
  /** Present and not 1: eBay has not published it yet. */
  ebayItemOrderStatus?: number
  /** Yuan for one US dollar, for this listing. */
  usdRate?: number | string | null
}

/** What searches take as `orderStatus`: the values of listings, joined by commas. */
export const OfferPhase = {
  open: '0',
  /** Also while the buyer still has to pay. */
  bought: '1,2,3,4',
  sold: '2,3,4',
} as const

export interface OfferSearchBody extends CardChoices {
  page: number
  pageSize: number
  sortType?: 'bid_cnt' | 'expiration_at' | 'create_at' | 'rmb_price'
  ascSort?: 'asc' | 'desc'
  /** An `OfferPhase`. */
  orderStatus: string
  keyword?: string[]
  /** Whole yuan; of eBay listings US dollars. */
  priceMin?: number
  priceMax?: number
  /** Ids, joined by commas. */
  sportId?: string
  /** 1 = only cards in the transfer warehouse. */
  isWareCard?: number
  /** Only this user's listings. */
  itemOwnerId?: number
  /** Values of `OfferListing.listFlag`, joined by commas. */
  listFlag?: string
  /** 1 = published on eBay. */
  ebayItemOrderStatus?: number
  fromPage?: 'search' | 'homePage'
}

/** One step in the bargaining of a buyer with the owner. */
export interface OfferBid {
  auctionOfferDetailId: number
  /** Who made it. */
  userId: number
  userNickName?: string
  userCredit?: number
  /** Yuan. */
  price: number
  createdAt: string
  description?: string
  /** A `BidStatus`. */
  status?: number
}

export interface OfferBidQuery {
  page: number
  pageSize: number
  direction: 'newer'
  /** The listing's `offerId`. */
  auctionOfferID: number
  /** Whose offers the owner looks at; a buyer sees their own. */
  buyerUserId?: number
}

/** An offer made on eBay. */
export interface EbayOfferBid {
  auctionOfferDetailID: number
  ebayName?: string
  ebayTimeStamp?: number | string
  /** US dollars. */
  ebayOfferUsdPrice?: number
  /** Waits for the owner's answer. */
  isNeedAnswer?: boolean
}

/** One step in the bargaining about an eBay offer. */
export interface EbayNegotiationEntry {
  /** `ebayBuyer`, or the owner. */
  offerUserId: number
  ebayName?: string
  /** US dollars. */
  ebayOfferUsdPrice?: number
  offerCreatedAt?: string
  description?: string
}

/** Without a price it refuses `auctionOfferDetailID`. */
export interface QuoteBidBody {
  /** The listing's `offerId`. */
  auctionOfferID: number
  /** What is answered; absent for a first offer. */
  auctionOfferDetailID?: number
  /** Yuan. */
  offerPrice?: number
  /** US dollars, for an offer on eBay. */
  usdOfferPrice?: number
  /** At most 120 characters. */
  offerDesc?: string
}

export interface QuoteAgreeBody {
  /** The listing's `offerId`. */
  auctionOfferID: number
  auctionOfferDetailID?: number
}

/** A buyer's bargaining in the lists of own offers. Prices in yuan. */
export interface MyOfferItem {
  auctionOfferId: number
  /** The buyer; `ebayBuyer` for eBay. */
  offerUserId: number
  /** The buyer's latest offer. */
  offerCreatedAt: string
  offerPrice?: number
  offerUsdPrice?: number
  /** An `AnswerStatus`. */
  offerStatus?: number
  /** The owner's latest answer. */
  ownerResponse?: { offerPrice?: number; offerUsdPrice?: number; offerStatus?: number; offerCreatedAt?: string } | null
  title?: string
  /** The title on eBay. */
  offerTitle?: string
  /** Object keys, joined by commas, the front first. */
  imgs?: string
  /** How often both have bargained. */
  bidCnt?: number
  expirationAt?: string
  /** As in `OfferListing`. */
  orderStatus?: number
  /** Of an eBay offer. */
  isNeedAnswer?: boolean
  ebayItemId?: string
  wareHousingId?: number
}

export interface MyOfferQuery {
  page: number
  pageSize: number
  keywords?: string
}

/** A card to list for offers. */
export interface QuoteCardBody extends Omit<CabinetCardEntry, 'switchSt'> {
  /** To change a saved card. */
  cabinetId?: number
  title: string
  /** As in `QuoteListingBody`. */
  offerType: OfferType
  onLineDay: number
}

/** Prices in fen, those of eBay in US cents. */
export interface QuoteListingBody {
  cabinetId: number
  offerType: OfferType
  ebayOfferType?: OfferType
  /** 15 or 30. */
  onLineDay: number
  /** A `ListedOn`. */
  onLineToEbayShop: number
  /** To buy the card at once. */
  rmbPriceFen: number
  /** Offers below are refused by themselves. */
  refuseRmbPriceFen?: number
  /** Offers above are accepted by themselves. */
  instantRmbPriceFen?: number
  ebayRmbPriceFen?: number
  ebayRefuseRmbPriceFen?: number
  ebayInstantRmbPriceFen?: number
  jsonData?: string
}

/** For cards that take offers within a range. */
export interface OfferRangeBody {
  cabinetId: number
  opMode: 1
  /** The lowest offer taken, in fen. */
  rmbPriceFen: number
  /** The highest, in fen. */
  instantRmbPriceFen: number
  /** 1 = on eBay too. */
  onLineToEbayShop?: number
}

/** Makes or withdraws an offer within such a range. */
export interface RangeBidBody {
  /** 0 makes the offer, 1 withdraws it. */
  opMode: 0 | 1
  cabinetId: number
  sellerId: number
  /** Fen; only to make one. */
  bidPrice?: number
}
