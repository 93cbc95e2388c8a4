import { OrderStatus, refunding, type OrderInfo, type OrderJsonData } from '@/serve/order'
import { readTime } from '@/utils/time'
import { isAuction, isExchange, sideOf, type OrderSide } from './readOrder'

/** Whose turn it is; in an exchange both sides have the same to do. */
type Turn = 'mine' | 'both' | 'theirs'

/**
 * Where an order stands for one person. Rows and detail pages all ask here; each has its own words and buttons for it.
 * `confirm`: whoever receives cards can still confirm them, though the backend counts them as received.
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

/** Who acts in a stage in which only one side does. */
const actors: Record<(typeof steps)[keyof typeof steps], OrderSide> = { pay: 'buyer', ship: 'seller', receive: 'buyer' }

const ends: Partial<Record<OrderStatus, OrderState>> = {
  [OrderStatus.done]: 'done',
  [OrderStatus.doneUnsettled]: 'confirm',
  [OrderStatus.cancelled]: 'cancelled',
  [OrderStatus.irregular]: 'irregular',
  [OrderStatus.irregularHandled]: 'irregularHandled',
}

/** Whoever is not the buyer sees what the seller sees. */
export function orderState(order: Staged, me: number): OrderState {
  const { status } = order
  if (status !== OrderStatus.unpaid && status !== OrderStatus.paid && status !== OrderStatus.shipped) return ends[status] ?? 'unknown'
  const step = steps[status]
  if (!isExchange(order)) return `${step}.${(sideOf(order, me) ?? 'seller') === actors[step] ? 'mine' : 'theirs'}`
  if (order.isMyStatus) return `${step}.theirs`
  return order.operatorUserId ? `${step}.mine` : `${step}.both`
}

/** A paid order that one side wants to cancel: `asked` by the viewer, or `wanted` by the other side, whose answer it waits for. */
export function cancelRequest(
  { status, isMyStatus }: Pick<OrderInfo, 'status' | 'isMyStatus'>,
  { refundStatus }: OrderJsonData,
): 'asked' | 'wanted' | undefined {
  if (refundStatus !== refunding || status === OrderStatus.cancelled) return undefined
  return isMyStatus ? 'asked' : 'wanted'
}

/** Waits for a step of one side. */
export const isOpenOrder = ({ status }: Pick<OrderInfo, 'status'>) =>
  status === OrderStatus.unpaid || status === OrderStatus.paid || status === OrderStatus.shipped

export const hasRated = ({ buyerVote, sellerVote }: OrderJsonData, side: OrderSide) => Boolean(side === 'buyer' ? buyerVote : sellerVote)

/** Whoever asks has sent their parcel. */
export const hasShipped = ({ status, isMyStatus, sellType }: Pick<OrderInfo, 'status' | 'isMyStatus' | 'sellType'>) =>
  status === OrderStatus.shipped ||
  status === OrderStatus.done ||
  (status === OrderStatus.paid && isExchange({ sellType }) && Boolean(isMyStatus))

/**
 * Until when an order has to be paid, in Unix seconds; nothing when no time runs. 0: it can't be read, and counts as past.
 * `auctionTerm`: how long the winner of an auction has, in seconds.
 */
export function payDeadline(order: OrderInfo, auctionTerm: unknown): number | undefined {
  if (order.status !== OrderStatus.unpaid) return undefined
  if (!isAuction(order)) return order.nextProcessEndtime ? (readTime(order.nextProcessEndtime) ?? 0) : undefined
  const won = readTime(order.creationDate)
  const term = Number(auctionTerm)
  return won && term > 0 ? won + term : undefined
}
