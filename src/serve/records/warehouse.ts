import type { AgentUser } from './auction'

export const WareStatus = {
  stored: 0,
  toAuction: 1,
  auctioned: 2,
  inCabinet: 3,
  givenAway: 4,
  shipping: 5,
  submittedForAuction: 6,
  /** Will be shipped once the shipping fee is paid. */
  unpaid: 7,
} as const

/** Values of `WareCard.fromOrderType`: whether the card came from an order, is going to an auction, or came from one. */
export const WareReason = { fromOrder: 1, toAuction: 2, fromAuction: 3 } as const

/** Status of a gift. Any other value: the receiver hasn't accepted it yet. */
export const GiftStatus = { accepted: 1, revoked: 2 } as const

/** Status of cards submitted for auction. */
export const ReAuctionOrderStatus = {
  reviewed: 0,
  /** The platform has quoted its advance payment. */
  quoted: 1,
  cancelled: 2,
  confirmed: 3,
  paidOut: 4,
} as const

/** A card in the user's transfer warehouse. */
export interface WareCard {
  /** Number of the platform's authentication, only digits. */
  authenticNumber: string | number
  title: string
  /** Object keys, comma-separated. */
  imgs: string
  /** A `WareStatus`. */
  status: number
  /** `status` as text to show. */
  statusTitle?: string
  /** Yuan. */
  price?: number | string
  createdAt?: number | string
  /** With `authenticNumber`, identifies one stay of the card in the warehouse. */
  updatedAt?: string
  /** Set while the card is listed for offers. */
  offerId?: number
  /** A `WareReason`. */
  fromOrderType?: number
  fromOrderNo?: string | number
  /** With status `unpaid`: the order for the shipping fee. With `WareReason.toAuction`: the auction's id. */
  toOrderNo?: string | number
  /** Present once the card is also in the cabinet. */
  cabinetId?: number
}

export interface WareCardQuery {
  pageNumber: number
  pageSize: number
  /** "0" in the warehouse, "2,6" to be auctioned, "9" in the cabinet, "5" to be shipped; absent: all. */
  fromType?: string
  /** 0 in the warehouse. In searches with `fromType` also 4 for "2,6", 9 for "9" and 5 for "5". */
  status?: number
}

export interface WareShipmentQuery {
  pageNumber: number
  pageSize: number
  /** 0 to the warehouse, 1 from the warehouse; absent: both. */
  inOut?: 0 | 1
  keyWord?: string
}

export interface WareShipment {
  orderNo: string
  /** Object keys, comma-separated. */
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
  /** A code of `OrderLogistics.thirdState`, as text. */
  thirdState?: string
  /** JSON text of a list of `TrackEntry`, the latest first. */
  jsonData?: string
  cardList?: ShippedCard[] | null
}

export interface ShippedCard {
  authenticNumber?: string | number
  title?: string
  /** Object keys, comma-separated. */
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
  /** The receiver's phone number, to verify `toUserID`. */
  toUserPhoneTag: string
}

export interface GiftQuery {
  pageNumber: number
  /** Same as `pageNumber`. */
  page: number
  pageSize: number
  /** 0 gifts from the user, 1 gifts to the user. */
  isReceive: 0 | 1
}

export interface GiftRecord {
  authenticNumber: string | number
  title: string
  /** Object keys or URLs, comma-separated. When absent, use `img`. */
  imgs?: string
  img?: string
  /** The other user. */
  nickName?: string
  avatarOss?: string
  createdAt?: number | string
  updatedAt?: string
  /** A `GiftStatus`. */
  orderStatus: number
}

/** Cards submitted for auction together. */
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
  /** The broker who handles the auction, if any. */
  agentUserInfo?: Partial<AgentUser> | null
  /** Cards on the requested page. */
  list?: ReAuctionCard[] | null
}

export interface ReAuctionCard {
  authenticNumber: string | number
  title: string
  /** Object keys, comma-separated. When absent, use `img`. */
  imgs?: string
  img?: string
  /** Yuan. */
  price?: number | string
  /** The platform's advance payment in yuan. */
  tsPrice?: number | string
}
