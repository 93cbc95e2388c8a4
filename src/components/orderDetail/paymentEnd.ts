import { payDeadline } from '@/components/order/orderState'
import type { OrderInfo } from '@/serve/order'
import { getRemainingMs } from '@/utils/time'

/** When an unpaid order closes, in Unix seconds; undefined when that time has passed. */
export function paymentEnd(order: OrderInfo, auctionTerm: unknown): number | undefined {
  const end = payDeadline(order, auctionTerm)
  return end && getRemainingMs(end) > 0 ? end : undefined
}
