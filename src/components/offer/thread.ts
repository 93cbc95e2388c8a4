import type { StateTone } from '@/look/StateTag.vue'
import {
  AnswerStatus,
  BidStatus,
  ebayBuyer,
  OfferType,
  SaleStatus,
  type MyOfferItem,
  type OfferBid,
  type OfferListing,
} from '@/serve/order'
import { isMe } from '@/utils/account'
import { serverNow } from '@/utils/clock'
import { divideByRate } from '@/utils/money'
import { readTime } from '@/utils/time'

// Offers for a listed card: its state, the actions of both sides, and the state of a thread in the lists of the user's offers.

export const maxOffers = 5

const closed: readonly number[] = [SaleStatus.removed, SaleStatus.irregular, SaleStatus.irregularHandled]
const isClosed = (orderStatus: number = SaleStatus.open) => closed.includes(orderStatus)

/** True when the listing was sold or removed. */
export const isOver = (orderStatus: number = SaleStatus.open) => orderStatus > SaleStatus.open || isClosed(orderStatus)

/** Counts whole hours: with `hours` 24, an offer lapses after 25 hours. */
const isLongAgo = (time: number, hours: number, now: number) => Math.floor((now - time) / 3600) > hours

export function isOfferLapsed(createdAt: string | undefined, hours: number, now: number): boolean {
  const time = readTime(createdAt)
  return time !== undefined && isLongAgo(time, hours, now)
}

// The page of a listing

/** `now`: server time in Unix seconds. */
const isListed = ({ expirationAt }: Pick<OfferListing, 'expirationAt'>, now: number) => (readTime(expirationAt) ?? 0) > now

/** True while both sides can still bargain. */
export const isOpenListing = (listing: Pick<OfferListing, 'expirationAt' | 'isDeleted' | 'orderStatus'>, now: number) =>
  isListed(listing, now) && listing.isDeleted !== 1 && !isOver(listing.orderStatus)

/** `toPay`: the viewer has bought the card but not paid yet. */
type OfferState = 'over' | 'removed' | 'sold' | 'toPay' | 'own' | 'open' | 'fixed'

/** State of a listing for the viewer. `now`: server time in Unix seconds. */
export function offerState(
  { expirationAt, isDeleted, orderStatus, orderNo, winnerUserId, itemOwnerId, userId, offerType }: OfferListing,
  now: number,
): OfferState {
  if (orderStatus === SaleStatus.unpaid && orderNo && isMe(winnerUserId)) return 'toPay'
  if (!isListed({ expirationAt }, now)) return 'over'
  if (isDeleted === 1 || isClosed(orderStatus)) return 'removed'
  if (Number(orderStatus) > SaleStatus.open) return 'sold'
  if (isMe(itemOwnerId ?? userId)) return 'own'
  return offerType === OfferType.open ? 'open' : 'fixed'
}

export const endedOffers: Partial<Record<OfferState, string>> = { over: '已结束', removed: '已下架', sold: '已售出' }

/** Text for a listing that ended before its time; undefined for others. */
export function earlyEnding({ isDeleted, orderStatus }: Pick<OfferListing, 'isDeleted' | 'orderStatus'>) {
  if (isDeleted === 1 || isClosed(orderStatus)) return endedOffers.removed
  return isOver(orderStatus) ? endedOffers.sold : undefined
}

const endingText = (state: OfferState) => (state === 'toPay' ? '您已购买该商品' : endedOffers[state] && `商品${endedOffers[state]}`)

/** Why the viewer can't make an offer any more; empty while they can. */
export function offerEnding(listing: OfferListing, now: number): string {
  const state = offerState(listing, now)
  return endingText(state) ?? (state === 'fixed' ? '卖家已关闭议价' : '')
}

// A thread: the latest row's author, status and age decide what can be done.

export const offersLeft = (rows: readonly Pick<OfferBid, 'userId'>[], me: number) =>
  Math.max(0, maxOffers - rows.filter(({ userId }) => userId === me).length)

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
  /** Newest first. */
  rows: readonly OfferBid[]
  me: number
  /** The buyer whose thread the owner views. */
  buyerId?: number
  /** Hours after which an offer lapses. */
  offerExpired: number
  /** Unix seconds. */
  now: number
}

const isPending = (status?: number) => status === BidStatus.countered || status === BidStatus.offered

/** True when the owner refused in this row. */
export const isRefusal = ({ status, userId }: OfferBid, ownerId?: number) =>
  userId === ownerId && status !== BidStatus.agreed && !isPending(status)

/** Actions that ask for a price. */
const priceActions: ThreadAction[] = ['counter', 'offer', 'offerAgain', 'bargainOn']

function ownerActions({ listing, rows: [latest], me, offerExpired, now }: Thread): ThreadAction[] {
  if (!latest) return answers
  if (latest.status === BidStatus.agreed) return listing.orderNo ? ['order'] : []
  if (latest.userId === me) return isPending(latest.status) ? [] : answers
  return latest.status === BidStatus.countered || isOfferLapsed(latest.createdAt, offerExpired, now) ? [] : answers
}

function buyerActions({ listing, rows, me, offerExpired, now }: Thread): ThreadAction[] {
  const [latest] = rows
  if (!latest) return ['offer']
  const isMine = latest.userId === me
  const ifLeft = (action: ThreadAction) => (offersLeft(rows, me) > 0 ? action : 'usedUp')
  if (latest.status === BidStatus.agreed) {
    if (!listing.orderNo) return []
    if (listing.orderStatus !== SaleStatus.unpaid) return ['order']
    return [isMine ? 'pay' : 'payAgreed']
  }
  if (isMine) return isOfferLapsed(latest.createdAt, offerExpired, now) ? [ifLeft('offerAgain')] : []
  if (!isPending(latest.status)) return [ifLeft('offer')]
  return [ifLeft('bargainOn'), 'agree']
}

export function threadActions(thread: Thread): ThreadAction[] {
  const { listing, rows, me, buyerId, now } = thread
  const { cabinetId, orderStatus = SaleStatus.open, orderNo, winnerUserId, itemOwnerId } = listing
  const isOwner = itemOwnerId === me
  if (!cabinetId || isClosed(orderStatus)) return []
  if (orderStatus > SaleStatus.open) {
    const buyer = isOwner ? buyerId : me
    if (!winnerUserId || (buyer && buyer !== winnerUserId)) return []
    // Bought at the listed price while bargaining.
    if (rows[0]?.status !== BidStatus.agreed) return orderNo ? ['order'] : []
  } else if (!isOpenListing(listing, now)) return []
  return isOwner ? ownerActions(thread) : buyerActions(thread)
}

/** Why the viewer can't send a price in this thread any more; empty while they can. */
export function entryEnding(thread: Thread): string {
  const {
    listing,
    rows: [latest],
    me,
    now,
  } = thread
  const actions = threadActions(thread)
  if (actions.some((action) => priceActions.includes(action))) return ''
  if (latest?.status === BidStatus.agreed) return '双方已达成一致'
  const ending = endingText(offerState(listing, now))
  if (ending) return ending
  if (actions.includes('usedUp')) return actionNames.usedUp
  return latest?.userId === me ? '您已在其他设备上报价' : '对方的报价已失效'
}

// The lists of the user's offers. A refusal is final here, although it can still be accepted on the thread's page.

/** `mine`: the user has to answer, `theirs`: the other side has to answer, `quiet`: nobody has to answer. */
export type OwnThreadState = 'agreed' | 'toPay' | 'cancelled' | 'ended' | 'lapsed' | 'refused' | 'mine' | 'theirs' | 'quiet'

export const ownThreadTags: Record<OwnThreadState, { text: string; tone: StateTone }> = {
  agreed: { text: '已成交', tone: 'over' },
  /** The buyer has one day to pay. */
  toPay: { text: '已成交', tone: 'go' },
  cancelled: { text: '已取消', tone: 'over' },
  ended: { text: '已结束', tone: 'over' },
  lapsed: { text: '已失效', tone: 'over' },
  refused: { text: '已拒绝', tone: 'bad' },
  mine: { text: '等待我的回复', tone: 'go' },
  theirs: { text: '等待对方的回复', tone: 'wait' },
  quiet: { text: '', tone: 'over' },
}

interface Viewing {
  /** The user is the owner and has received the offers. */
  received: boolean
  /** Hours after which a thread without new offers lapses. */
  offerExpired: number
  /** The listing ended while the user was watching. */
  hasEnd?: boolean
}

export const isEbayThread = ({ ebayItemId, offerUserId }: MyOfferItem) => Boolean(ebayItemId) && Number(offerUserId) === ebayBuyer

/** True when either side has accepted the other's price. */
const isAgreed = ({ offerStatus, ownerResponse }: MyOfferItem) =>
  offerStatus === AnswerStatus.accepted || ownerResponse?.offerStatus === AnswerStatus.accepted

/** True when the listing has ended or the latest offer of both sides is too old. */
function hasLapsed({ offerCreatedAt, ownerResponse, expirationAt }: MyOfferItem, offerExpired: number, now: number) {
  const latest = Math.max(readTime(offerCreatedAt) ?? 0, readTime(ownerResponse?.offerCreatedAt) ?? 0)
  return (readTime(expirationAt) ?? Infinity) < now || isLongAgo(latest, offerExpired, now)
}

export function ownThreadState(item: MyOfferItem, { received, offerExpired, hasEnd }: Viewing, now = serverNow() / 1000): OwnThreadState {
  const { ownerResponse, orderStatus, isNeedAnswer } = item
  if (isAgreed(item)) {
    if (orderStatus === SaleStatus.cancelled) return 'cancelled'
    return orderStatus === SaleStatus.unpaid && !received ? 'toPay' : 'agreed'
  }
  if (isOver(orderStatus)) return 'ended'
  const isLapsed = hasLapsed(item, offerExpired, now)
  if (hasEnd && !isLapsed) return 'ended'
  const ownersTurn = received ? 'mine' : 'theirs'
  if (isEbayThread(item)) return isNeedAnswer ? ownersTurn : 'quiet'
  if (isLapsed) return 'lapsed'
  if (ownerResponse?.offerStatus === AnswerStatus.refused) return 'refused'
  if (!ownerResponse) return ownersTurn
  return received ? 'theirs' : 'mine'
}

/** Time until which the thread can be answered, in Unix seconds; 0 when it can't be. */
export function ownThreadEnd(item: MyOfferItem, { offerExpired }: Viewing, now = serverNow() / 1000): number {
  const { orderStatus = SaleStatus.open } = item
  if (isAgreed(item) || orderStatus > SaleStatus.open || orderStatus === SaleStatus.removed || hasLapsed(item, offerExpired, now)) return 0
  return readTime(item.expirationAt) ?? 0
}

interface SaidPrice {
  name: '对方报价' | '我的报价'
  sign: '￥' | '$'
  amount: number
}

type Amounts = Pick<MyOfferItem, 'offerPrice' | 'offerUsdPrice'>

/** Amounts of eBay threads are in dollars, or in yuan while the exchange rate is unknown. */
function amountOf({ offerPrice = 0, offerUsdPrice }: Amounts, isEbay: boolean, dollarRate: number): Pick<SaidPrice, 'sign' | 'amount'> {
  if (!isEbay) return { sign: '￥', amount: offerPrice }
  if (offerUsdPrice) return { sign: '$', amount: offerUsdPrice }
  return dollarRate > 0 ? { sign: '$', amount: divideByRate(offerPrice, dollarRate) } : { sign: '￥', amount: offerPrice }
}

/** The latest prices of both sides. The price that the state refers to comes first. */
export function ownThreadPrices(item: MyOfferItem, state: OwnThreadState, received: boolean, dollarRate: number): SaidPrice[] {
  const isEbay = isEbayThread(item)
  const { ownerResponse: answer, offerStatus } = item
  const offered: SaidPrice = { name: received ? '对方报价' : '我的报价', ...amountOf(item, isEbay, dollarRate) }
  if (!answer?.offerPrice && !answer?.offerUsdPrice) return [offered]
  const answered: SaidPrice = { name: received ? '我的报价' : '对方报价', ...amountOf(answer, isEbay, dollarRate) }
  const isAboutAnswer =
    state === (received ? 'theirs' : 'mine') || (answer.offerStatus === AnswerStatus.accepted && offerStatus !== AnswerStatus.accepted)
  return isAboutAnswer ? [answered, offered] : [offered, answered]
}
