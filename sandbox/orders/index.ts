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

// Orders exist for every payment: top-ups, auctions, sales, exchanges and accepted offers.

/** The internal record of an order. `describeOrder` creates the one for responses. */
export interface Order extends Omit<OrderInfo, 'jsonData' | 'isMyStatus' | 'operatorUserId' | 'cabinetBrief' | 'nickName'> {
  operatorUserId: number
  data: OrderJsonData
  parcels: OrderLogistics[]
  /** The chat group in which the sale was agreed. */
  tid?: number
  /** User who has asked to cancel the order after payment. */
  cancelledBy?: number
  /** The order sends cards from the transfer warehouse to their owner. */
  isTakeOut?: true
  /** Users who have deleted the order from their lists. */
  hiddenFrom: number[]
  /** Called once when the order is completed: pays the seller and transfers the cards. */
  settle?: () => void
  /** Called when the order is cancelled: makes its cards available again. */
  release?: () => void
}

type NewOrder = Pick<Order, 'sellType' | 'buyerId' | 'sellerId' | 'buyerPay'> & Partial<Order>

export const orders = state(() => new Map<string, Order>())

/** Creates an order record without saving it, for previews. Amounts in fen. */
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
  // Walks rely on these numbers.
  const created = { ...draftOrder(order), orderId, orderNo: `2026${String(orderId).padStart(6, '0')}` }
  orders.set(created.orderNo, created)
  return created
}

export const isExchange = ({ sellType }: Pick<Order, 'sellType'>) => sellType === SellType.exchange
const isParty = ({ buyerId, sellerId }: Order, userId: number) => [buyerId, sellerId].includes(userId)
export const otherOf = ({ buyerId, sellerId }: Order, userId: number) => (buyerId === userId ? sellerId : buyerId)

/** Fails for orders of other users. */
export function findOrder(orderNo: string | undefined, userId: number): Order {
  const order = orders.get(String(orderNo ?? ''))
  return order && isParty(order, userId) ? order : fail(500, '订单不存在')
}

/** Newest first. */
export const ordersOf = (userId: number) =>
  [...orders.values()].filter((order) => isParty(order, userId) && !order.hiddenFrom.includes(userId)).reverse()

/** True if the user waits for the other side: after their own step, or after asking to cancel. */
const isWaiting = ({ data, cancelledBy, operatorUserId }: Order, userId: number) =>
  (data.refundStatus === refunding ? cancelledBy : operatorUserId) === userId

/** `given`: for the list of the viewer's sales. In an exchange, it shows the cards that the viewer gives away. */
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
