import type { AddressStep, RefundStep } from '@/utils/cardData'
import type { ShippingAddress } from './address'
import type { UserWarehouse } from './user'

export const OrderStatus = {
  unpaid: 1,
  /** Paid, to be shipped. */
  paid: 2,
  /** Shipped, to be received. */
  shipped: 3,
  /** Received. Of a top-up: paid. */
  done: 4,
  /** Receipt can still be confirmed, as after `shipped`. */
  doneUnsettled: 41,
  cancelled: 5,
  /** Waits for customer service. */
  irregular: -1,
  irregularHandled: -2,
} as const
export type OrderStatus = (typeof OrderStatus)[keyof typeof OrderStatus]

/** Of `refundStats` and `refundStatus`: one side has asked to cancel a paid order. */
export const refunding = 1

/** Of an auction, or a listing for offers: how the sale stands. */
export const SaleStatus = {
  /** Nobody has bought it, yet or for good. */
  open: 0,
  ...OrderStatus,
  /** Who won did not pay in time. */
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
  /** Several auction orders paid as one. */
  combinedAuction: 11,
} as const
export type SellType = (typeof SellType)[keyof typeof SellType]

/** Only the platform's own auctions know the codes 3 and 5 to 7. */
export const DeliveryType = {
  mail: 0,
  /** In person, with pick-up codes. */
  pickup: 1,
  /** The sender ships to the transfer warehouse, which sends the parcel on. */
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
/** Stands for eBay as the buyer of an offer order, and as who bids for a listing. */
export const ebayBuyer = 9

/** Amounts are in fen, times are texts to show as they are. */
export interface OrderInfo {
  orderId: number
  /** Digits. What every operation and page takes. */
  orderNo: string
  status: OrderStatus
  sellType: SellType
  subType?: number
  /** Travels under this spelling. */
  diliveryType: DeliveryType
  /** `ebayBuyer` for a card sold to eBay. */
  buyerId: number
  /** `officialSeller` for the platform's own auctions. */
  sellerId: number
  /** In lists: the other side's name. */
  nickName?: string
  /** The price, or the buyer's difference in an exchange. Without the deposit. */
  buyerPay: number
  /** The seller's difference in an exchange. */
  sellerPay: number
  /** Deposits of an exchange. */
  buyerMargin?: number
  sellerMargin?: number
  /** Service fees. */
  buyerFeeV2?: number
  sellerFeeV2?: number
  /** Handling fee for jerseys in an exchange. */
  sellerPreFee?: number
  /** The signed-in user has done their part of this stage; while a cancellation is asked for: asked for it. */
  isMyStatus?: boolean
  /** Who has done their part of this stage; 0 nobody. */
  operatorUserId?: number
  /** In lists: `refunding`, or 0. */
  refundStats?: number
  /** When this stage has to be done. */
  nextProcessEndtime?: string
  creationDate?: string
  negociationId?: number
  /** In lists: all cards. */
  cabinetBrief?: CabinetBrief[] | null
  /** Cards that the buyer gives. */
  buyerCabinetBrief?: CabinetBrief[] | null
  /** Cards that the seller gives. */
  sellerCabinetBrief?: CabinetBrief[] | null
  /** Where an auction's card lies. `defaultFlag` 0: it can't stay in the transfer warehouse. */
  warehouse?: UserWarehouse | null
  /** JSON text of `OrderJsonData`; may be empty. */
  jsonData?: string
}

export interface CabinetBrief {
  cabinetId: number
  title: string
  /** Object keys, joined by commas, the front first. */
  imgs: string
  /** Yuan. */
  rmbPrice: number | string
  /** Above 0: the card lies in the transfer warehouse. */
  wareCabinetId?: number
}

/** Amounts in fen. */
export interface OrderJsonData {
  /** JSON texts of `ShippingAddress`. */
  buyerAddressJson?: string
  sellerAddressJson?: string
  /** `refunding`, or nothing. */
  refundStatus?: number
  /** Present once that side has rated the other. */
  buyerVote?: unknown
  sellerVote?: unknown
  buyerPickupCode?: string
  sellerPickupCode?: string
  /** The parcel from the seller, by way of the transfer warehouse: absent or 0 under way, 1 arrived there, above 1 sent on. */
  warehouseSellerStatus?: number
  /** The same for the buyer's parcel in an exchange. */
  warehouseBuyerStatus?: number
  /** JSON texts of a list of `OrderCoupon`. */
  buyerCoupons?: string
  sellerCoupons?: string
  buyerShipFee?: number
  sellerShipFee?: number
  buyerPayTime?: string
  sellerPayTime?: string
  /** Of cards taken out of the transfer warehouse: `WareTakeOutRequest.transSportType`. */
  transportType?: number
  /** Set when the sale comes from a group. */
  groupTradeId?: number
  /** Set while a change of address waits for the other side's answer. */
  changeAddressStatus?: unknown
  /** Sold to eBay: the fee as a part of the price. */
  ebayServiceFeeRate?: number | string
  transactionPriceUSD?: number
  /** May stand in double quotes. */
  usdRate?: number | string
}

export const CouponType = { redPacket: 1, voucher: 2 } as const

export interface OrderCoupon {
  couponId: number
  /** A `CouponType`. */
  couponType: number
  name?: string
  /** Fen; lines without any are not shown. */
  deductAmount?: number
  /** Vouchers count until then. */
  expireDate?: string
}

/** What an order costs, in fen. */
export interface FeeDetail {
  /** Service fee. */
  fee?: number
  /** What the buyer pays, with the service fee. */
  buyerPay?: number
  shipFee?: number
  shipFeeDetail?: ShipFeeDetail[] | null
  /** Those that were applied. */
  coupon?: OrderCoupon[] | null
  /** Service fees for jerseys; one above 0 is shown instead of `fee`. */
  needPrePayFee?: number
  monthPrePayFee?: number
  /** The part that the wallet pays. */
  balancePay?: number
  /** What is left to pay. */
  payAmount?: number
  /** Of a merged payment: what was applied to which order number. */
  couponUseInfo?: Record<string, OrderCoupon[]>
}

export interface ShipFeeDetail {
  shipFeeFen: number
  /** The order total from which it is free, in fen. */
  feeShipMinTotalCost?: number
  /** The warehouse that ships. */
  wareconfigName?: string
}

/** An order that would come out of a plan or a purchase, before it exists. */
export interface OrderPreview {
  FeeDetail: FeeDetail
  OrderInfo: OrderInfo
}

/** A voucher of the user. */
export interface DiscountCoupon {
  couponId: number
  name: string
  /** Fen. */
  amount: number
  /** JSON text: `ruleText`, and `min_order_amt` in fen. */
  rule?: string
  expireDate?: string
  /** The order that it was used for. */
  orderId?: number
}

export interface CouponQuery {
  pageNumber: number
  /** The same number again. */
  page: number
  pageSize: number
  /** 0 usable, 1 used or expired. */
  type: 0 | 1
  /** This and the following only to choose vouchers for an order. */
  sellType?: number
  /** Fen. */
  payAmount?: number
  orderNo?: string
  orderId?: number
}

/** "AGGPAY" is a bank card, paid in a web page. */
export type PayChannel = 'ALIPAY' | 'WECHAT' | 'AGGPAY' | 'wallet'

export interface PayChannelList {
  /** In the order to show them. */
  payChannel?: PayChannel[] | null
  /** "ALIPAY" when absent. */
  defaultChann?: PayChannel
}

/** Amounts in fen. */
export interface WalletBalance {
  availableBalance?: number
  /** What a broker can withdraw while commission is locked. */
  subTotalAvailableBalance?: number
  lockBalance?: number
  /** Commission of a broker that waits for an invoice. */
  lockAgentBalance?: number
  margin?: number
}

export interface OrderPayRequest {
  orderNo: string
  diliveryType?: DeliveryType
  payChannel?: PayChannel
  /** 1 from the pay pop-up of an order's page, which sends no channel. */
  payType?: number
  /** The payer is not the buyer: both sides of an exchange pay. */
  isSeller?: boolean
  /** Where the web cashier of "AGGPAY" leads back to; empty for other channels. */
  redirectUrl?: string
  /** Only for deliveries that go to an address. */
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
  /** Where the payer goes on; absent when nothing is left to pay. */
  payUrl?: string
  /** The WeChat mini program in which it is paid. */
  appUserName?: string
}

export interface OrderListQuery {
  pageNumber: number
  pageSize: number
  /** 1 orders for which the user sends cards, 2 those for which they receive some. */
  type?: 1 | 2
  status?: OrderStatus[]
  /** [1]: a refund is under way. */
  refundStats?: number[]
  /** Server time of the first page in Unix seconds, repeated for the later ones. */
  timestamp?: number
  wareconfigIds?: number[]
  /** The orders of one community group. */
  tid?: number
  /** With `tid`: a refund is under way. */
  RefundStApplying?: number[]
}

export interface AuctionOrderQuery extends Omit<OrderListQuery, 'tid' | 'RefundStApplying'> {
  keyword?: string
  /** A seller's name. */
  sellerKeyword?: string
  orderNos?: string[]
}

/** Takes single values where the lists take several. */
export interface OrderSearchBody extends Omit<OrderListQuery, 'tid' | 'RefundStApplying' | 'status' | 'refundStats'> {
  status?: OrderStatus
  /** Values of `OrderInfo.refundStats`. */
  refundStatus?: number
  /** The order lists send it so … */
  keyword?: string
  /** … and the order search so. */
  keyWord?: string
}

export interface Warehouse {
  warehouseId: number
  warehouseName: string
}

export interface CancelReply {
  orderNo: string
  /** Takes the own request back, or agrees to the other side's. */
  replyType: typeof RefundStep.withdrawn | typeof RefundStep.agreed
}

export interface ShipmentRequest {
  orderNo: string
  logisticsCompany: string
  trackingNumber: string
}

/** One parcel of an order. */
export interface OrderLogistics {
  /** The latest one has the highest. */
  logisticsId: number
  /** 1 to the buyer, 2 to the seller, otherwise away from `userId`. */
  type: number
  /** Who sent it. */
  userId: number
  logisticsCompany: string
  trackingNumber: string
  /** 0 under way, 1 collected, 3 signed for, 4 returned, 5 out for delivery, 14 refused, 20 to be collected. */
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
  /** "3" to pay, "1" to ship, "2" to receive. */
  notifyType: '1' | '2' | '3'
  /** What the other side reads. */
  pushImJsonData: string
}

/** For an unpaid order just its new address; for a paid one a step on which both sides have to agree. */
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
