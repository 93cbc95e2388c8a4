import { OrderStatus, refunding, type OrderInfo, type OrderJsonData } from '@/serve/order'
import { readTime } from '@/utils/time'
import { isAuction, isExchange, sideOf, type OrderSide } from './readOrder'

/** Who has to act. In an exchange both sides pay, ship and receive. */
type Turn = 'mine' | 'both' | 'theirs'

/**
 * An order's state from one person's side. Rows and detail pages derive their texts and buttons from it. `confirm`: the backend
 * counts the cards as received, but the receiver can still confirm them.
 */
export type OrderState =
  | `${'pay' | 'ship' | 'receive'}.${Turn}`
  | 'confirm'
  | 'done'
  | 'cancelled'
  | 'irregular'
  | 'irregularHandled'
  | 'unknown'

type Staged = Pick<OrderInfo, 'status' | 'sellType' | 'buyerId' | 'sellerId' | 'isMyStatus' | 'operatorUserId'>

const steps = { [OrderStatus.unpaid]: 'pay', [OrderStatus.paid]: 'ship', [OrderStatus.shipped]: 'receive' } as const

/** The side that acts in each step, except in an exchange. */
const actors: Record<(typeof steps)[keyof typeof steps], OrderSide> = { pay: 'buyer', ship: 'seller', receive: 'buyer' }

const endStates: Partial<Record<OrderStatus, OrderState>> = {
  [OrderStatus.done]: 'done',
  [OrderStatus.doneUnsettled]: 'confirm',
  [OrderStatus.cancelled]: 'cancelled',
  [OrderStatus.irregular]: 'irregular',
  [OrderStatus.irregularHandled]: 'irregularHandled',
}

/** A viewer who is neither buyer nor seller sees the seller's state. */
export function orderState(order: Staged, me: number): OrderState {
  const { status } = order
  if (status !== OrderStatus.unpaid && status !== OrderStatus.paid && status !== OrderStatus.shipped) return endStates[status] ?? 'unknown'
  const step = steps[status]
  if (!isExchange(order)) return `${step}.${(sideOf(order, me) ?? 'seller') === actors[step] ? 'mine' : 'theirs'}`
  if (order.isMyStatus) return `${step}.theirs`
  return order.operatorUserId ? `${step}.mine` : `${step}.both`
}

/** A pending request to cancel: `asked` by the viewer, or `wanted` by the other side, which needs the viewer's answer. */
export function cancelRequest(
  { status, isMyStatus }: Pick<OrderInfo, 'status' | 'isMyStatus'>,
  { refundStatus }: OrderJsonData,
): 'asked' | 'wanted' | undefined {
  if (refundStatus !== refunding || status === OrderStatus.cancelled) return undefined
  return isMyStatus ? 'asked' : 'wanted'
}

export const isOpenOrder = ({ status }: Pick<OrderInfo, 'status'>) =>
  status === OrderStatus.unpaid || status === OrderStatus.paid || status === OrderStatus.shipped

export const hasRated = ({ buyerVote, sellerVote }: OrderJsonData, side: OrderSide) => Boolean(side === 'buyer' ? buyerVote : sellerVote)

/** Whether the viewer has sent their parcel. Only valid for the side that ships. */
export const hasShipped = ({ status, isMyStatus, sellType }: Pick<OrderInfo, 'status' | 'isMyStatus' | 'sellType'>) =>
  status === OrderStatus.shipped ||
  status === OrderStatus.done ||
  (status === OrderStatus.paid && isExchange({ sellType }) && Boolean(isMyStatus))

/**
 * The payment deadline in Unix seconds; undefined when there is none, 0 when it is unreadable. `auctionTerm`: seconds that the
 * winner of an auction has for paying.
 */
export function payDeadline(order: OrderInfo, auctionTerm: unknown): number | undefined {
  if (order.status !== OrderStatus.unpaid) return undefined
  if (!isAuction(order)) return order.nextProcessEndtime ? (readTime(order.nextProcessEndtime) ?? 0) : undefined
  const won = readTime(order.creationDate)
  const term = Number(auctionTerm)
  return won && term > 0 ? won + term : undefined
}
