import type { AgentUser } from './auction'

export const WareStatus = {
  stored: 0,
  toAuction: 1,
  auctioned: 2,
  inCabinet: 3,
  givenAway: 4,
  shipping: 5,
  handedOver: 6,
  /** To be sent as soon as its fee is paid. */
  unpaid: 7,
} as const

/** Which order, or auction, a card of the warehouse names: where it came from, or where it goes. */
export const WareReason = { fromOrder: 1, toAuction: 2, fromAuction: 3 } as const

/** Of a gift. Any other waits for its receiver. */
export const GiftStatus = { accepted: 1, revoked: 2 } as const

/** Of cards that were handed over for auction. */
export const ReAuctionOrderStatus = {
  reviewed: 0,
  /** The platform has said what it pays in advance. */
  quoted: 1,
  cancelled: 2,
  confirmed: 3,
  paidOut: 4,
} as const

/** A card in the user's transfer warehouse. */
export interface WareCard {
  /** Digits: the code under which the card was authenticated. */
  authenticNumber: string | number
  title: string
  /** Object keys, joined by commas. */
  imgs: string
  /** A `WareStatus`. */
  status: number
  /** The same in words. */
  statusTitle?: string
  /** Yuan. */
  price?: number | string
  createdAt?: number | string
  /** Tells two stays of the same card apart. */
  updatedAt?: string
  /** Set while the card is listed for offers. */
  offerId?: number
  /** A `WareReason`. */
  fromOrderType?: number
  fromOrderNo?: string | number
  /** Of an unpaid one the order whose payment ships it. */
  toOrderNo?: string | number
  /** Once the card has a place in the cabinet. */
  cabinetId?: number
}

export interface WareCardQuery {
  pageNumber: number
  pageSize: number
  /** "0" in the warehouse, "2,6" to be auctioned, "9" in the cabinet, "5" to be shipped; absent all. */
  fromType?: string
  /** A value of `WareCard.status`. */
  status?: number
}

export interface WareShipmentQuery {
  pageNumber: number
  pageSize: number
  /** 0 to the warehouse, 1 out of it; absent both. */
  inOut?: 0 | 1
  keyWord?: string
}

export interface WareShipment {
  orderNo: string
  /** Object keys, joined by commas. */
  img?: string
  /** 0 auction, 1 authentication, 2 sale, 3 exchange. */
  type: number
  /** 0 under way, 1 arrived, 2 sent. */
  status: number
  cardCount: number
  trackingNumber?: string
  updatedAt?: number | string
}

export interface WareShipmentTrack {
  trackNumber?: string | number
  /** The codes of `OrderLogistics.thirdState`, as text. */
  thirdState?: string
  /** JSON text of a list of `TrackEntry`, the latest first. */
  jsonData?: string
  cardList?: ShippedCard[] | null
}

export interface ShippedCard {
  authenticNumber?: string | number
  title?: string
  /** Object keys, joined by commas. */
  imgs?: string
  url?: string
  cabinetId?: number
  rmbPrice?: number | string
}

export interface WareTakeOutRequest {
  authenticNumber: number[]
  addressID?: number
  /** 0 receiver pays, by land; 1 receiver pays, by air; 2 paid now, by land; 3 paid now, by air. Free shipping: 0. */
  transSportType: 0 | 1 | 2 | 3
  type: 0
}

export interface GiftRequest {
  authenticNumber: number[]
  /** The password for gifts. */
  passWord: string
  toUserID: number
  /** The receiver's phone number, as a check. */
  toUserPhoneTag: string
}

export interface GiftQuery {
  pageNumber: number
  /** The same number again. */
  page: number
  pageSize: number
  /** 0 given, 1 received. */
  isReceive: 0 | 1
}

export interface GiftRecord {
  authenticNumber: string | number
  title: string
  /** Object keys or addresses, joined by commas; absent: `img`. */
  imgs?: string
  img?: string
  /** The other side. */
  nickName?: string
  avatarOss?: string
  createdAt?: number | string
  updatedAt?: string
  /** A `GiftStatus`. */
  orderStatus: number
}

/** Cards handed over for auction. */
export interface ReAuctionOrder {
  orderNo: string
  cardCount: number
  /** A `ReAuctionOrderStatus`. */
  orderStatus: number
  /** Object keys. */
  imgs?: string[] | null
  /** Yuan. */
  tsPriceTotal?: number
}

export interface ReAuctionOrderDetail {
  /** Number of cards. */
  count: number
  /** As in `ReAuctionOrder`. */
  orderStatus: number
  /** Yuan. */
  totalPrice?: number | string
  createAt?: string
  /** The broker, if there is one. */
  agentUserInfo?: Partial<AgentUser> | null
  /** The cards of this page. */
  list?: ReAuctionCard[] | null
}

export interface ReAuctionCard {
  authenticNumber: string | number
  title: string
  /** Object keys, joined by commas; absent: `img`. */
  imgs?: string
  img?: string
  /** Yuan. */
  price?: number | string
  /** What the platform pays in advance, in yuan. */
  tsPrice?: number | string
}
