import type { AddressStep, RefundStep } from '@/utils/cardData'
import type { ShippingAddress } from './address'
import type { UserWarehouse } from './user'

export const OrderStatus = {
  unpaid: 1,
  /** Paid, not yet shipped. */
  paid: 2,
  /** Shipped, not yet received. */
  shipped: 3,
  /** Received. For top-ups: paid. */
  done: 4,
  /** Receipt can still be confirmed, as for `shipped`. */
  doneUnsettled: 41,
  cancelled: 5,
  /** Customer service has to handle the order. */
  irregular: -1,
  irregularHandled: -2,
} as const
export type OrderStatus = (typeof OrderStatus)[keyof typeof OrderStatus]

/** Value of `refundStats` and `refundStatus` after one side has asked to cancel a paid order. */
export const refunding = 1

/** Status of an auction or of a listing for offers. */
export const SaleStatus = {
  /** Not sold, whether still running or ended. */
  open: 0,
  ...OrderStatus,
  /** The winner did not pay in time. */
  overdue: -10,
  /** Taken down. */
  removed: -100,
} as const

export const SellType = {
  /** Cards for cards: both sides pay, ship and receive. */
  exchange: 0,
  groupTrade: 1,
  sale: 2,
  topUp: 3,
  auction: 4,
  depositTopUp: 5,
  /** An accepted offer, or a listed card bought at its price. */
  offer: 7,
  /** Several auction orders paid together. */
  combinedAuction: 11,
} as const
export type SellType = (typeof SellType)[keyof typeof SellType]

/** Codes 3 and 5 to 7 are only for the platform's own auctions. */
export const DeliveryType = {
  mail: 0,
  /** Handed over in person, confirmed with pick-up codes. */
  pickup: 1,
  /** The sender ships to the transfer warehouse, which forwards the parcel. */
  warehouse: 2,
  /** The sender pays, by land. */
  prepaidLand: 3,
  /** The card stays in the buyer's transfer warehouse. */
  storage: 4,
  /** The receiver pays, by land. */
  collectLand: 5,
  prepaidAir: 6,
  collectAir: 7,
} as const
export type DeliveryType = (typeof DeliveryType)[keyof typeof DeliveryType]

/** `sellerId` of the platform's own auctions. */
export const officialSeller = 7
/** User id that represents an eBay buyer, in orders and in offers. */
export const ebayBuyer = 9

/** Amounts are in fen. Times are texts to show unchanged. */
export interface OrderInfo {
  orderId: number
  /** Only digits. Operations and pages identify the order by this number, not by `orderId`. */
  orderNo: string
  status: OrderStatus
  sellType: SellType
  subType?: number
  /** The backend uses this spelling. */
  diliveryType: DeliveryType
  /** `ebayBuyer` for a card sold to eBay. */
  buyerId: number
  /** `officialSeller` for the platform's own auctions. */
  sellerId: number
  /** In lists: the other side's name. */
  nickName?: string
  /** The price, or in an exchange the amount that the buyer pays in addition to cards. Excludes the deposit. */
  buyerPay: number
  /** In an exchange, the amount that the seller pays in addition to cards. */
  sellerPay: number
  /** Deposits of an exchange. */
  buyerMargin?: number
  sellerMargin?: number
  /** Service fees. */
  buyerFeeV2?: number
  sellerFeeV2?: number
  /** Handling fee for jerseys in an exchange. */
  sellerPreFee?: number
  /** The signed-in user has completed their part of this stage. While `refunding`: the signed-in user asked to cancel. */
  isMyStatus?: boolean
  /** The user who has completed their part of this stage; 0 for nobody. */
  operatorUserId?: number
  /** In lists: `refunding`, or 0. */
  refundStats?: number
  /** Deadline for this stage. */
  nextProcessEndtime?: string
  creationDate?: string
  negociationId?: number
  /** In lists: all cards. */
  cabinetBrief?: CabinetBrief[] | null
  /** The buyer's cards. */
  buyerCabinetBrief?: CabinetBrief[] | null
  /** The seller's cards. */
  sellerCabinetBrief?: CabinetBrief[] | null
  /** Where an auctioned card is stored. `defaultFlag` 0: the card can't stay in the transfer warehouse. */
  warehouse?: UserWarehouse | null
  /** JSON text of `OrderJsonData`; may be empty. */
  jsonData?: string
}

export interface CabinetBrief {
  cabinetId: number
  title: string
  /** Object keys, comma-separated, the card's front first. */
  imgs: string
  /** Yuan. */
  rmbPrice: number | string
  /** Above 0: the card is in the transfer warehouse. */
  wareCabinetId?: number
}

/** Amounts in fen. */
export interface OrderJsonData {
  /** JSON text of a `ShippingAddress`, like `sellerAddressJson`. */
  buyerAddressJson?: string
  sellerAddressJson?: string
  /** `refunding` or absent. */
  refundStatus?: number
  /** Present once the buyer has rated the seller. `sellerVote` is the reverse. */
  buyerVote?: unknown
  sellerVote?: unknown
  buyerPickupCode?: string
  sellerPickupCode?: string
  /** The seller's parcel via the transfer warehouse: absent or 0 on its way there, 1 arrived there, above 1 forwarded. */
  warehouseSellerStatus?: number
  /** The same for the buyer's parcel in an exchange. */
  warehouseBuyerStatus?: number
  /** JSON text of an `OrderCoupon` list, like `sellerCoupons`. */
  buyerCoupons?: string
  sellerCoupons?: string
  buyerShipFee?: number
  sellerShipFee?: number
  buyerPayTime?: string
  sellerPayTime?: string
  /** For cards shipped from the transfer warehouse: `WareTakeOutRequest.transSportType`. */
  transportType?: number
  /** Present for a sale in a community group. */
  groupTradeId?: number
  /** Present while the other side has to answer a change of address. */
  changeAddressStatus?: unknown
  /** For a card sold on eBay: eBay's fee as a fraction of the price. */
  ebayServiceFeeRate?: number | string
  transactionPriceUSD?: number
  /** Yuan for one US dollar. The text may contain double quotes. */
  usdRate?: number | string
}

export const CouponType = { redPacket: 1, voucher: 2 } as const

export interface OrderCoupon {
  couponId: number
  /** A `CouponType`. */
  couponType: number
  name?: string
  /** Fen. Coupons without an amount are not shown. */
  deductAmount?: number
  /** Expiry date of a voucher. */
  expireDate?: string
}

/** The fees of an order, in fen. */
export interface FeeDetail {
  /** Service fee. */
  fee?: number
  /** The buyer's total, including the service fee. */
  buyerPay?: number
  shipFee?: number
  shipFeeDetail?: ShipFeeDetail[] | null
  /** The applied coupons. */
  coupon?: OrderCoupon[] | null
  /** Service fees for jerseys. Use the first of the two that is above 0 in place of `fee`. */
  needPrePayFee?: number
  monthPrePayFee?: number
  /** The part paid from the wallet. */
  balancePay?: number
  /** The remaining amount to pay. */
  payAmount?: number
  /** For a combined payment: the applied coupons by order number. */
  couponUseInfo?: Record<string, OrderCoupon[]>
}

export interface ShipFeeDetail {
  shipFeeFen: number
  /** Order total from which shipping is free, in fen. */
  feeShipMinTotalCost?: number
  /** The warehouse that ships. */
  wareconfigName?: string
}

/** A preview of the order that a plan or purchase would create. */
export interface OrderPreview {
  FeeDetail: FeeDetail
  OrderInfo: OrderInfo
}

/** A voucher of the signed-in user. */
export interface DiscountCoupon {
  couponId: number
  name: string
  /** Fen. */
  amount: number
  /** JSON text: `ruleText`, and `min_order_amt` in fen. */
  rule?: string
  expireDate?: string
  /** The order on which the voucher was used. */
  orderId?: number
}

export interface CouponQuery {
  pageNumber: number
  /** Same as `pageNumber`. */
  page: number
  pageSize: number
  /** 0 usable, 1 used or expired. */
  type: 0 | 1
  /** This field and the next three are only for choosing vouchers for an order. */
  sellType?: number
  /** Fen. */
  payAmount?: number
  orderNo?: string
  orderId?: number
}

/** "AGGPAY" is payment by bank card on a web page. */
export type PayChannel = 'ALIPAY' | 'WECHAT' | 'AGGPAY' | 'wallet'

export interface PayChannelList {
  /** In display order. */
  payChannel?: PayChannel[] | null
  /** Default: "ALIPAY". */
  defaultChann?: PayChannel
}

/** Amounts in fen. */
export interface WalletBalance {
  availableBalance?: number
  /** Amount that a broker can withdraw while commission is locked. */
  subTotalAvailableBalance?: number
  lockBalance?: number
  /** Commission that is locked until the broker submits an invoice. */
  lockAgentBalance?: number
  margin?: number
}

export interface OrderPayRequest {
  orderNo: string
  diliveryType?: DeliveryType
  payChannel?: PayChannel
  /** 1 when paying from the order page's pop-up, which sends no `payChannel`. */
  payType?: number
  /** The payer is the seller: in an exchange both sides pay. */
  isSeller?: boolean
  /** Where the web cashier of "AGGPAY" returns to; empty for other channels. */
  redirectUrl?: string
  /** Only for delivery types that need an address. */
  addressId?: number
  couponIds?: number[]
}

export interface BatchPayRequest {
  /** 1 only computes the fees, 0 pays. */
  isOnlyCalc: 0 | 1
  orderNos: string[]
  payChannel: PayChannel
  diliveryType: DeliveryType
  redirectUrl?: string
  addressId?: number
  /** Coupon ids by order number. */
  couponUseInfo?: Record<string, number[]>
}

export interface PayLaunchInfo {
  /** URL where the user pays; absent when nothing is left to pay. */
  payUrl?: string
  /** The WeChat mini program where the user pays. */
  appUserName?: string
}

export interface OrderListQuery {
  pageNumber: number
  pageSize: number
  /** 1 orders in which the user sends cards, 2 orders in which the user receives cards. */
  type?: 1 | 2
  status?: OrderStatus[]
  /** [1] = only orders with a pending refund. */
  refundStats?: number[]
  /** Server time in Unix seconds when the first page was loaded; later pages repeat it. */
  timestamp?: number
  wareconfigIds?: number[]
  /** Only orders of this community group. */
  tid?: number
  /** [1] = only orders with a pending refund. Used together with `tid`. */
  RefundStApplying?: number[]
}

export interface AuctionOrderQuery extends Omit<OrderListQuery, 'tid' | 'RefundStApplying'> {
  keyword?: string
  /** A seller's name. */
  sellerKeyword?: string
  orderNos?: string[]
}

/** Takes one value for fields that accept lists in `OrderListQuery`. */
export interface OrderSearchBody extends Omit<OrderListQuery, 'tid' | 'RefundStApplying' | 'status' | 'refundStats'> {
  status?: OrderStatus
  /** Values of `OrderInfo.refundStats`. */
  refundStatus?: number
  /** The search text as sent by the order lists. */
  keyword?: string
  /** The search text as sent by the order search page. */
  keyWord?: string
}

export interface Warehouse {
  warehouseId: number
  warehouseName: string
}

export interface CancelReply {
  orderNo: string
  /** Withdraws the user's own request to cancel, or agrees to the other side's. */
  replyType: typeof RefundStep.withdrawn | typeof RefundStep.agreed
}

export interface ShipmentRequest {
  orderNo: string
  logisticsCompany: string
  trackingNumber: string
}

/** One parcel of an order. */
export interface OrderLogistics {
  /** The latest parcel has the highest id. */
  logisticsId: number
  /** 1 to the buyer, 2 to the seller. For other values, `userId` tells who sent the parcel. */
  type: number
  /** The sender. */
  userId: number
  logisticsCompany: string
  trackingNumber: string
  /** 0 in transit, 1 picked up, 3 signed for, 4 returned, 5 out for delivery, 14 refused, 20 waiting for the carrier. */
  thirdState?: number
  /** JSON text of a list of `TrackEntry`, the latest first. */
  jsonData?: string
}

export interface TrackEntry {
  ftime: string
  context: string
}

export interface OrderReminder {
  orderNo: string
  /** "3" reminds to pay, "1" to ship, "2" to confirm receipt. */
  notifyType: '1' | '2' | '3'
  /** The message to the other side. */
  pushImJsonData: string
}

/** For an unpaid order, sets the new address. For a paid order, one step of a change that both sides have to agree to. */
export type AddressChange = { orderNo: string; addressId: number } | AddressChangeStep

export interface AddressChangeStep {
  orderNo: string
  addressId: number
  diliveryType: DeliveryType
  isConfirm: AddressStep
  /** JSON text of the `AddressChangeProposal`. */
  jsonData: string
}

export interface AddressChangeProposal {
  orderNo: string
  addressId: number
  diliveryType: DeliveryType
  isConfirm: typeof AddressStep.asked
  /** The proposed address. */
  json: ShippingAddress
}

export interface ImpressionTag {
  id: number
  impressionName: string
}

export interface OrderVote {
  orderNo: string
  /** 5 good, 0 bad. */
  voteStar: 5 | 0
  comment: string
  /** Ids of the chosen impressions; only with a good rating. */
  impressList?: number[]
}
