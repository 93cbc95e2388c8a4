import type { CabinetCardEntry, HeldCard } from './cabinet'
import type { CardChoices } from './card'

/** `open`: the listing takes offers. `fixed`: the card is sold only at the listed price. */
export const OfferType = { open: 0, fixed: 2 } as const
export type OfferType = (typeof OfferType)[keyof typeof OfferType]

/** Where a card is listed. */
export const ListedOn = { app: 1, ebay: 2, both: 3 } as const

/** Status of the latest offer or answer. Any other value means a new offer by the buyer, or a refusal by the owner. */
export const BidStatus = {
  /** The owner has proposed another price; the buyer has to answer. */
  countered: 1,
  agreed: 2,
  /** The other side has to answer. */
  offered: 3,
} as const

/** Values of `offerStatus` in `MyOfferItem`. Any other value: an answer is pending. */
export const AnswerStatus = { accepted: 2, refused: 3 } as const

/** A card listed for offers. */
export interface OfferListing extends HeldCard {
  offerId: number
  cabinetId?: number
  /** The owner. Some lists use `userId`. */
  itemOwnerId?: number
  userId?: number
  /** Shown when `title` is absent. */
  enTitle?: string
  /** Object keys or URLs, comma-separated, the card's front first. When empty, use `img`. */
  imgs?: string
  img?: string
  /** Buy-now price on eBay, in US dollars. Lists spell the field `eBayRmbPrice`. */
  ebayRmbPrice?: number
  eBayRmbPrice?: number
  /** An `OfferType`, like `ebayOfferType`. */
  offerType?: number
  /** Yuan. Lower offers are refused automatically; offers above `instantRmbPrice` are accepted automatically. */
  refuseRmbPrice?: number
  instantRmbPrice?: number
  /** The same limits in fen. */
  refuseRmbPriceFen?: number
  instantRmbPriceFen?: number
  /** Offer type and limits for eBay, in US dollars. */
  ebayOfferType?: number
  ebayRefuseRmbPrice?: number
  ebayInstantRmbPrice?: number
  /** A `ListedOn`. */
  listFlag?: number
  /** End of the listing. Lists use `onSaleExpireTs`. */
  expirationAt?: string
  /** A `SaleStatus`. */
  orderStatus?: number
  orderNo?: string
  /** The buyer. */
  winnerUserId?: number
  /** Yuan. */
  finalPrice?: number
  /** Number of offers. */
  bidCnt?: number
  /** Above 0: the listing can be shared. */
  status?: number
  /** Above 0: the card is in the transfer warehouse. */
  wareHousingId?: number
  authenticNumber?: string | number
  ebayItemId?: string
  /** Any value other than 1: not yet published on eBay. */
  ebayItemOrderStatus?: number
  /** Yuan for one US dollar, for this listing. */
  usdRate?: number | string | null
}

/** Values for `orderStatus` in searches: several `SaleStatus` codes, comma-separated. */
export const OfferPhase = {
  open: '0',
  /** Includes listings that the buyer still has to pay for. */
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
  /** Whole yuan; for eBay listings, US dollars. */
  priceMin?: number
  priceMax?: number
  /** Ids, comma-separated. */
  sportId?: string
  /** 1 = only cards in the transfer warehouse. */
  isWareCard?: number
  /** Only this user's listings. */
  itemOwnerId?: number
  /** Values of `OfferListing.listFlag`, comma-separated. */
  listFlag?: string
  /** 1 = published on eBay. */
  ebayItemOrderStatus?: number
  fromPage?: 'search' | 'homePage'
}

/** One offer or answer between a buyer and the owner. */
export interface OfferBid {
  auctionOfferDetailId: number
  /** The user who made the offer or answer. */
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
  /** The buyer whose offers the owner wants to see. Buyers omit it and get their own. */
  buyerUserId?: number
}

/** An offer made on eBay. */
export interface EbayOfferBid {
  auctionOfferDetailID: number
  ebayName?: string
  ebayTimeStamp?: number | string
  /** US dollars. */
  ebayOfferUsdPrice?: number
  /** The owner has to answer. */
  isNeedAnswer?: boolean
}

/** One offer or answer between an eBay buyer and the owner. */
export interface EbayNegotiationEntry {
  /** `ebayBuyer` or the owner's id. */
  offerUserId: number
  ebayName?: string
  /** US dollars. */
  ebayOfferUsdPrice?: number
  offerCreatedAt?: string
  description?: string
}

/** Makes or answers an offer. Without a price, refuses the offer `auctionOfferDetailID`. */
export interface QuoteBidBody {
  /** The listing's `offerId`. */
  auctionOfferID: number
  /** The offer to answer; absent for a first offer. */
  auctionOfferDetailID?: number
  /** Yuan. */
  offerPrice?: number
  /** US dollars, when answering an eBay offer. */
  usdOfferPrice?: number
  /** At most 120 characters. */
  offerDesc?: string
}

export interface QuoteAgreeBody {
  /** The listing's `offerId`. */
  auctionOfferID: number
  auctionOfferDetailID?: number
}

/** A buyer's latest offer and the owner's answer, in the lists of sent and received offers. Prices in yuan. */
export interface MyOfferItem {
  auctionOfferId: number
  /** The buyer; `ebayBuyer` for eBay. */
  offerUserId: number
  /** Time of the buyer's latest offer. */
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
  /** Object keys, comma-separated, the card's front first. */
  imgs?: string
  /** Number of offers and answers. */
  bidCnt?: number
  expirationAt?: string
  /** As in `OfferListing`. */
  orderStatus?: number
  /** Only for eBay offers: the owner has to answer. */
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
  /** Only when changing a saved card. */
  cabinetId?: number
  title: string
  /** As in `QuoteListingBody`. */
  offerType: OfferType
  onLineDay: number
}

/** Prices in fen; eBay prices in US cents. */
export interface QuoteListingBody {
  cabinetId: number
  offerType: OfferType
  ebayOfferType?: OfferType
  /** 15 or 30. */
  onLineDay: number
  /** A `ListedOn`. */
  onLineToEbayShop: number
  /** The buy-now price. */
  rmbPriceFen: number
  /** Lower offers are refused automatically. */
  refuseRmbPriceFen?: number
  /** Higher offers are accepted automatically. */
  instantRmbPriceFen?: number
  ebayRmbPriceFen?: number
  ebayRefuseRmbPriceFen?: number
  ebayInstantRmbPriceFen?: number
  jsonData?: string
}

/** Lists a card for offers within a price range. */
export interface OfferRangeBody {
  cabinetId: number
  opMode: 1
  /** Lowest accepted offer, in fen. */
  rmbPriceFen: number
  /** Highest accepted offer, in fen. */
  instantRmbPriceFen: number
  /** 1 = also list the card on eBay. */
  onLineToEbayShop?: number
}

/** Makes or withdraws an offer within the price range. */
export interface RangeBidBody {
  /** 0 makes the offer, 1 withdraws it. */
  opMode: 0 | 1
  cabinetId: number
  sellerId: number
  /** Fen. Only when making an offer. */
  bidPrice?: number
}
