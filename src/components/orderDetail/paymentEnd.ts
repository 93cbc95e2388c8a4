import { isAuction } from '@/components/order/readOrder'
import { OrderStatus, type OrderInfo } from '@/serve/order'
import { getRemainingMs, readTime } from '@/utils/time'

/** When an unpaid order closes by itself, in Unix seconds; nothing once that has passed. `auctionDelay`: what winners have, in seconds. */
export function paymentEnd(order: OrderInfo, auctionDelay: unknown): number | undefined {
  if (order.status !== OrderStatus.unpaid) return undefined
  const won = readTime(order.creationDate)
  const delay = Number(auctionDelay) || 0
  const end = isAuction(order) ? won && delay && won + delay : readTime(order.nextProcessEndtime)
  return end && getRemainingMs(end) > 0 ? end : undefined
}
