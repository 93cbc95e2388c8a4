import { DeliveryType, OrderStatus, type OrderInfo } from '@/serve/order'
import { now, state, timeText } from './answer'

// Everything that is paid for is an order: top-ups, auctions, sales, exchanges.

type NewOrder = Pick<OrderInfo, 'sellType' | 'buyerId' | 'sellerId' | 'buyerPay'> & Partial<OrderInfo>

export const orders = state(() => new Map<string, OrderInfo>())

/** Amounts in fen. */
export function createOrder(order: NewOrder): OrderInfo {
  const orderId = 10_001 + orders.size
  const created: OrderInfo = {
    orderId,
    orderNo: `${Math.floor(now() / 1000)}${orderId}`,
    status: OrderStatus.unpaid,
    diliveryType: DeliveryType.mail,
    sellerPay: 0,
    creationDate: timeText(now()),
    ...order,
  }
  orders.set(created.orderNo, created)
  return created
}
