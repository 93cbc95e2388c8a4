import { OrderStatus, type OrderInfo } from '@/serve/order'
import { isExchange } from '@/components/order/readOrder'

/** Whether the user still has to pay. `closed` orders accept no payment. */
export type PaymentState = 'open' | 'paid' | 'closed'

/** For an exchange: the state of the user's own part. */
export function paymentState(order: Pick<OrderInfo, 'status' | 'sellType' | 'isMyStatus'>): PaymentState {
  if (order.status === OrderStatus.unpaid) return isExchange(order) && order.isMyStatus ? 'paid' : 'open'
  return order.status > OrderStatus.unpaid && order.status !== OrderStatus.cancelled ? 'paid' : 'closed'
}

/** For `usePaymentCheck`: true when paid, false when still to pay, "closed" when the order accepts no payment. */
export function isPaidOrClosed(order: Parameters<typeof paymentState>[0]): boolean | 'closed' {
  const state = paymentState(order)
  return state === 'closed' ? state : state === 'paid'
}
