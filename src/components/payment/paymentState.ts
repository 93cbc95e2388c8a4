import { OrderStatus, type OrderInfo } from '@/serve/order'
import { isExchange } from '@/components/order/readOrder'

/** What is left to do for whoever came to pay: `closed` orders take no payment any more. */
export type PaymentState = 'open' | 'paid' | 'closed'

/** Of an exchange the own part. */
export function paymentState(order: Pick<OrderInfo, 'status' | 'sellType' | 'isMyStatus'>): PaymentState {
  if (order.status === OrderStatus.unpaid) return isExchange(order) && order.isMyStatus ? 'paid' : 'open'
  return order.status > OrderStatus.unpaid && order.status !== OrderStatus.cancelled ? 'paid' : 'closed'
}

/** What became of a payment that has been sent. */
export function isPaidOrClosed(order: Parameters<typeof paymentState>[0]): boolean | 'closed' {
  const state = paymentState(order)
  return state === 'closed' ? state : state === 'paid'
}
