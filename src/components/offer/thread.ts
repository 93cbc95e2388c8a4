import type { OfferBid, OfferListing } from '@/serve/order'
import { readTime } from '@/utils/time'

// What each side may do in the bargaining about a listed card. The latest row decides: its author, its status and its age.

export const mostOffers = 5

export const isClosed = (orderStatus = 0) => [-100, -1, -2].includes(orderStatus)

/** Also for what was sold. */
export const isOver = (orderStatus = 0) => orderStatus > 0 || isClosed(orderStatus)

/** Only whole hours count: with 24 an offer stands until it is 25 hours old. */
export function isOfferLapsed(createdAt: string | undefined, hours: number, now: number): boolean {
  const time = readTime(createdAt)
  return time !== undefined && Math.floor((now - time) / 3600) > hours
}

export const offersLeft = (rows: readonly Pick<OfferBid, 'userId'>[], me: number) => Math.max(0, mostOffers - rows.filter(({ userId }) => userId === me).length)

export type ThreadAction = 'counter' | 'refuse' | 'agree' | 'offer' | 'offerAgain' | 'bargainOn' | 'usedUp' | 'pay' | 'payAgreed' | 'order'

export const actionNames: Record<ThreadAction, string> = {
  counter: '拒绝并报价',
  refuse: '拒绝',
  agree: '同意',
  offer: '去报价',
  offerAgain: '重新报价',
  bargainOn: '重新议价',
  usedUp: '出价次数达到上限',
  pay: '已同意(去支付)',
  payAgreed: '对方已同意(去支付)',
  order: '查看订单',
}

export const answers: ThreadAction[] = ['counter', 'refuse', 'agree']

interface Thread {
  listing: OfferListing
  /** The latest first. */
  rows: readonly OfferBid[]
  me: number
  /** Whose thread the owner looks at. */
  buyerId?: number
  /** Hours. */
  offerExpired: number
  /** Unix seconds. */
  now: number
}

const waits = (status?: number) => status === 1 || status === 3

function ownerActions({ listing, rows: [latest], me, offerExpired, now }: Thread): ThreadAction[] {
  if (!latest) return answers
  if (latest.status === 2) return listing.orderNo ? ['order'] : []
  if (latest.userId === me) return waits(latest.status) ? [] : answers
  return latest.status === 1 || isOfferLapsed(latest.createdAt, offerExpired, now) ? [] : answers
}

function buyerActions({ listing, rows, me, offerExpired, now }: Thread): ThreadAction[] {
  const [latest] = rows
  if (!latest) return ['offer']
  const isMine = latest.userId === me
  if (latest.status === 2) {
    if (!listing.orderNo) return []
    if (listing.orderStatus !== 1) return ['order']
    return [isMine ? 'pay' : 'payAgreed']
  }
  if (isMine) return isOfferLapsed(latest.createdAt, offerExpired, now) ? ['offerAgain'] : []
  if (!waits(latest.status)) return ['offer']
  return [offersLeft(rows, me) > 0 ? 'bargainOn' : 'usedUp', 'agree']
}

export function threadActions(thread: Thread): ThreadAction[] {
  const { listing, me, buyerId } = thread
  const { cabinetId, orderStatus = 0, winnerUserId, itemOwnerId } = listing
  if (!cabinetId || isClosed(orderStatus)) return []
  if (orderStatus > 0 && (!winnerUserId || (buyerId && buyerId !== winnerUserId))) return []
  return itemOwnerId === me ? ownerActions(thread) : buyerActions(thread)
}
