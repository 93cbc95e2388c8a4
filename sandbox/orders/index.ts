import {
  DeliveryType,
  officialSeller,
  OrderStatus,
  refunding,
  SellType,
  type OrderInfo,
  type OrderJsonData,
  type OrderLogistics,
} from '@/serve/order'
import { accounts, nickNameOf } from '../accounts'
import { fail, now, state, timeText } from '../answer'

// Everything that is paid for is an order: top-ups, auctions, sales, exchanges, accepted offers.

/** As the sandbox keeps it; `describeOrder` makes what somebody gets to see. */
export interface Order extends Omit<OrderInfo, 'jsonData' | 'isMyStatus' | 'operatorUserId' | 'cabinetBrief' | 'nickName'> {
  operatorUserId: number
  data: OrderJsonData
  parcels: OrderLogistics[]
  /** The group in which it was agreed upon. */
  tid?: number
  /** Who asked to cancel it after it was paid. */
  cancelledBy?: number
  /** Its cards lie in the transfer warehouse, and go to their owner. */
  isTakeOut?: true
  /** Who has taken it out of their lists. */
  hiddenFrom: number[]
  /** Runs once, when it is done: the seller gets the money, the card its new owner. */
  settle?: () => void
  /** Runs when it is cancelled: its cards can be traded again. */
  release?: () => void
}

type NewOrder = Pick<Order, 'sellType' | 'buyerId' | 'sellerId' | 'buyerPay'> & Partial<Order>

export const orders = state(() => new Map<string, Order>())

/** As it would be, before anybody confirms it. Amounts in fen. */
export const draftOrder = (order: NewOrder): Order => ({
  orderId: 0,
  orderNo: '',
  status: OrderStatus.unpaid,
  diliveryType: DeliveryType.mail,
  sellerPay: 0,
  buyerFeeV2: 0,
  sellerFeeV2: 0,
  operatorUserId: 0,
  data: {},
  parcels: [],
  hiddenFrom: [],
  creationDate: timeText(now()),
  ...order,
})

export function createOrder(order: NewOrder): Order {
  const orderId = 10_001 + orders.size
  // Walks know the numbers.
  const created = { ...draftOrder(order), orderId, orderNo: `2026${String(orderId).padStart(6, '0')}` }
  orders.set(created.orderNo, created)
  return created
}

export const isExchange = ({ sellType }: Pick<Order, 'sellType'>) => sellType === SellType.exchange
const isParty = ({ buyerId, sellerId }: Order, userId: number) => [buyerId, sellerId].includes(userId)
export const otherOf = ({ buyerId, sellerId }: Order, userId: number) => (buyerId === userId ? sellerId : buyerId)

/** Another person's order is none. */
export function findOrder(orderNo: string | undefined, userId: number): Order {
  const order = orders.get(String(orderNo ?? ''))
  return order && isParty(order, userId) ? order : fail(500, '订单不存在')
}

/** The newest first. */
export const ordersOf = (userId: number) =>
  [...orders.values()].filter((order) => isParty(order, userId) && !order.hiddenFrom.includes(userId)).reverse()

/** The user has done what the stage asks of them, or has asked to cancel. */
const isWaiting = ({ data, cancelledBy, operatorUserId }: Order, userId: number) =>
  (data.refundStatus === refunding ? cancelledBy : operatorUserId) === userId

/** `given`: for the list of what the viewer sends, which shows the cards that leave. */
export function describeOrder(order: Order, viewer: number, given = false): OrderInfo {
  const { data, parcels: _, cancelledBy: __, hiddenFrom: ___, settle: ____, release: _____, isTakeOut: ______, ...rest } = order
  const other = accounts.get(otherOf(order, viewer))
  const isBuyersPile = isExchange(order) && (viewer === order.buyerId) === given
  return {
    ...rest,
    nickName: other ? nickNameOf(other) : otherOf(order, viewer) === officialSeller ? 'Tessaro竞价' : undefined,
    isMyStatus: isWaiting(order, viewer),
    refundStats: data.refundStatus === refunding ? refunding : 0,
    cabinetBrief: isBuyersPile ? order.buyerCabinetBrief : order.sellerCabinetBrief,
    jsonData: JSON.stringify(data),
  }
}
