import type { StateTone } from '@/look/StateTag.vue'
import { ebayBuyer, type MyOfferItem } from '@/serve/order'
import { serverNow } from '@/utils/clock'
import { readTime } from '@/utils/time'

// A thread as it stands in the lists of own offers. A refusal is final here, though the thread itself still takes an agreement.

/** `mine`: the user has to answer, `theirs`: the other side. `quiet`: nobody has to. */
export type OwnThreadState = 'agreed' | 'cancelled' | 'ended' | 'lapsed' | 'refused' | 'mine' | 'theirs' | 'quiet'

export const ownThreadTags: Record<OwnThreadState, { text: string; tone: StateTone }> = {
  agreed: { text: '已成交', tone: 'over' },
  cancelled: { text: '已取消', tone: 'over' },
  ended: { text: '已结束', tone: 'over' },
  lapsed: { text: '已失效', tone: 'over' },
  refused: { text: '已拒绝', tone: 'bad' },
  mine: { text: '等待我的回复', tone: 'go' },
  theirs: { text: '等待对方的回复', tone: 'wait' },
  quiet: { text: '', tone: 'over' },
}

export interface Viewing {
  /** The user is the owner, who has received the offers. */
  received: boolean
  /** Hours after which a thread without a new word lapses. */
  offerExpired: number
  /** The user has seen the listing run out. */
  hasEnd?: boolean
}

const hour = 3600

export const isEbayThread = ({ ebayItemId, offerUserId }: MyOfferItem) => Boolean(ebayItemId) && Number(offerUserId) === ebayBuyer

/** Only whole hours count. */
function hasLapsed({ offerCreatedAt, ownerResponse, expirationAt }: MyOfferItem, offerExpired: number, now: number) {
  const latest = Math.max(readTime(offerCreatedAt) ?? 0, readTime(ownerResponse?.offerCreatedAt) ?? 0)
  return (readTime(expirationAt) ?? Infinity) < now || Math.floor((now - latest) / hour) > offerExpired
}

const isOver = (orderStatus = 0) => orderStatus > 0 || [-100, -1, -2].includes(orderStatus)

export function ownThreadState(item: MyOfferItem, { received, offerExpired, hasEnd }: Viewing, now = serverNow() / 1000): OwnThreadState {
  const { offerStatus, ownerResponse, orderStatus, isNeedAnswer } = item
  if (offerStatus === 2 || ownerResponse?.offerStatus === 2) return orderStatus === 5 ? 'cancelled' : 'agreed'
  if (isOver(orderStatus)) return 'ended'
  const isLapsed = hasLapsed(item, offerExpired, now)
  if (hasEnd && !isLapsed) return 'ended'
  const ownersTurn = received ? 'mine' : 'theirs'
  if (isEbayThread(item)) return isNeedAnswer ? ownersTurn : 'quiet'
  if (isLapsed) return 'lapsed'
  if (ownerResponse?.offerStatus === 3) return 'refused'
  if (!ownerResponse) return ownersTurn
  return received ? 'theirs' : 'mine'
}

/** Until when the user can still do something, in Unix seconds; 0 for none. */
export function ownThreadEnd(item: MyOfferItem, { offerExpired }: Viewing, now = serverNow() / 1000): number {
  const isAgreed = item.offerStatus === 2 || item.ownerResponse?.offerStatus === 2
  if (isAgreed || Number(item.orderStatus) > 0 || item.orderStatus === -100 || hasLapsed(item, offerExpired, now)) return 0
  return readTime(item.expirationAt) ?? 0
}

export interface SaidPrice {
  name: '对方报价' | '我的报价'
  sign: '￥' | '$'
  amount: number
}

type Amounts = Pick<MyOfferItem, 'offerPrice' | 'offerUsdPrice'>

/** Of eBay threads in dollars; in yuan while nobody knows what a dollar costs. */
function amountOf({ offerPrice = 0, offerUsdPrice }: Amounts, isEbay: boolean, dollarRate: number): Pick<SaidPrice, 'sign' | 'amount'> {
  if (!isEbay) return { sign: '￥', amount: offerPrice }
  if (offerUsdPrice) return { sign: '$', amount: offerUsdPrice }
  return dollarRate > 0 ? { sign: '$', amount: offerPrice / dollarRate } : { sign: '￥', amount: offerPrice }
}

/** What both sides have offered last: first what the state is about. */
export function ownThreadPrices(item: MyOfferItem, state: OwnThreadState, received: boolean, dollarRate: number): SaidPrice[] {
  const isEbay = isEbayThread(item)
  const { ownerResponse: answer, offerStatus } = item
  const offered: SaidPrice = { name: received ? '对方报价' : '我的报价', ...amountOf(item, isEbay, dollarRate) }
  if (!answer?.offerPrice && !answer?.offerUsdPrice) return [offered]
  const answered: SaidPrice = { name: received ? '我的报价' : '对方报价', ...amountOf(answer, isEbay, dollarRate) }
  const isAboutAnswer = state === (received ? 'theirs' : 'mine') || (answer.offerStatus === 2 && offerStatus !== 2)
  return isAboutAnswer ? [answered, offered] : [offered, answered]
}
