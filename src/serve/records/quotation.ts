import type { CabinetCardEntry, HeldCard } from './cabinet'
import type { CardChoices } from './card'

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
  /** 0 takes offers, 2 only sells at its price. */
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
  /** 1 the app, 2 eBay, 3 both. */
  listFlag?: number
  /** Until when it is listed; lists call it `onSaleExpireTs`. */
  expirationAt?: string
  /** 0 open, 1 the buyer has to pay, 2 to 4 sold, 5 cancelled, -1 and -2 closed, -100 removed. */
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

export interface OfferSearchBody extends CardChoices {
  page: number
  pageSize: number
  sortType?: 'bid_cnt' | 'expiration_at' | 'create_at' | 'rmb_price'
  ascSort?: 'asc' | 'desc'
  /** Values of `OfferListing.orderStatus`, joined by commas. */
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
  /** Only the latest one's counts: 2 agreed, 1 and 3 wait for an answer. */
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
  /** 2 = accepted. */
  offerStatus?: number
  /** The owner's latest answer. `offerStatus`: 2 accepted, 3 refused. */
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
  offerType: number
  onLineDay: number
}

/** Prices in fen, those of eBay in US cents. */
export interface QuoteListingBody {
  cabinetId: number
  /** 0 takes offers, 2 only sells at its price. */
  offerType: number
  ebayOfferType?: number
  /** 15 or 30. */
  onLineDay: number
  /** 1 the app, 2 eBay, 3 both. */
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
