import type { IMMessage } from '@/platform/im'
import { OrderStatus, SellType } from '@/serve/records/order'
import { isMe } from '@/utils/account'
import { AddressStep, cardDataOf, MessageCode, RatingStep, RefundStep, type CardData, type CardEntry } from '@/utils/cardData'

// Messages that the backend posts into chats on behalf of a user. Their ids and codes may be numbers or strings.

type Posted = Pick<IMMessage, 'type' | 'attach' | 'from'>

export const codeOf = ({ attach }: Pick<IMMessage, 'attach'>) => Number(attach?.msgType)

export const cardsOf = ({ cardInfo = [] }: CardData) => cardInfo
export const giftOf = ({ cardInfo }: CardData): CardEntry => cardInfo?.[0] ?? {}

const isSet = (value: number | string | undefined) => value !== undefined && value !== '' && Number(value) !== 0

/** True for messages shown as a centred line of text (`getOrderNoticeText`) instead of a card. */
export function isTip(message: Posted): boolean {
  if (message.type !== 'custom' || !message.attach) return false
  const code = codeOf(message)
  const data = cardDataOf(message)
  if (code === MessageCode.cancelled || code >= MessageCode.arrived) return true
  if (code === MessageCode.shipping) return isSet(data.subOrderStatus) || !data.cardInfo
  if (code === MessageCode.refund) return Number(data.subOrderStatus) > RefundStep.asked
  if (code === MessageCode.gift) return data.opActionList?.[0]?.opMethod === 'del'
  return (
    [MessageCode.payment, MessageCode.rating, MessageCode.address, MessageCode.receipt].some((one) => one === code) &&
    isSet(data.subOrderStatus)
  )
}

/** True for messages that only change other cards, or report what the reader did. */
export function isHidden(message: Posted & Pick<IMMessage, 'scene'>): boolean {
  if (message.type !== 'custom' || message.attach?.msgType === undefined) return false
  const code = codeOf(message)
  const data = cardDataOf(message)
  if (code === MessageCode.control) return true
  const ops = data.opActionList
  const isInGroup = message.scene === 'team'
  if (ops && !ops.some(({ opMethod }) => opMethod === 'add') && (isInGroup || code !== MessageCode.gift)) return true
  if (isInGroup) return false
  return (
    (code === MessageCode.rating && Number(data.subOrderStatus) === RatingStep.both) ||
    (code === MessageCode.receipt && isMe(data.operatorUserId))
  )
}

export const isWish = ({ pushInfo }: Pick<IMMessage, 'pushInfo'>) => pushInfo?.pushContent?.includes('想要') === true

/**
 * Labels at the bottom of a card. `by`: who can take this step. `ends`: an outcome that stays on its card, whatever happens to the order.
 */
export const cardSteps = {
  pay: { text: '去付款', by: 'me' },
  paid: { text: '已付款' },
  ship: { text: '去发货', by: 'me' },
  remindShip: { text: '提醒对方发货', by: 'other' },
  shipped: { text: '已发货' },
  receive: { text: '确认收货', by: 'me' },
  remindReceive: { text: '提醒对方收货', by: 'other' },
  received: { text: '已收货' },
  rate: { text: '去评价', by: 'me' },
  rated: { text: '已评价' },
  refunding: { text: '退款申请中' },
  withdrawRefund: { text: '取消退款', by: 'other' },
  answerRefund: { text: '去处理', by: 'me' },
  refundRefused: { text: '已拒绝申请', ends: true },
  refundWithdrawn: { text: '已撤销退款', ends: true },
  withdrawAddress: { text: '取消申请', by: 'other' },
  answerAddress: { text: '去处理', by: 'me' },
  addressAgreed: { text: '已同意', ends: true },
  addressRefused: { text: '已拒绝', ends: true },
  addressWithdrawn: { text: '已取消', ends: true },
} as const satisfies Record<string, { text: string; by?: 'me' | 'other'; ends?: true }>

type CardStep = keyof typeof cardSteps

/** Who has already taken the current step, from the reader's point of view. */
type Actor = 'nobody' | 'me' | 'other'

/** True when only the buyer pays and only the seller ships. */
export const isOneWay = ({ sellType }: CardData) =>
  [SellType.sale, SellType.offer, SellType.auction, SellType.combinedAuction].some((one) => one === Number(sellType))

interface OrderView {
  data: CardData
  status: number
  sub: number
  actedBy: Actor
  isSeller: boolean
  isOneSided: boolean
}

function readOrder(data: CardData): OrderView {
  const isSeller = isMe(data.sellerUserId)
  const isBySeller = isSet(data.operatorUserId) && Number(data.operatorUserId) === Number(data.sellerUserId)
  return {
    data,
    status: Number(data.currentOrderStatus),
    sub: Number(data.subOrderStatus) || 0,
    actedBy: isSet(data.operatorUserId) ? (isBySeller === isSeller ? 'me' : 'other') : 'nobody',
    isSeller,
    isOneSided: isOneWay(data),
  }
}

/** In an exchange both sides pay, ship and confirm. By status and by who has already done so. */
const exchangeSteps: Partial<Record<number, Record<Actor, CardStep>>> = {
  [OrderStatus.unpaid]: { nobody: 'pay', me: 'paid', other: 'pay' },
  [OrderStatus.paid]: { nobody: 'ship', me: 'remindShip', other: 'ship' },
  [OrderStatus.shipped]: { nobody: 'receive', me: 'received', other: 'receive' },
}

function rating({ sub, actedBy, isSeller }: OrderView): CardStep {
  const hasRated = sub === RatingStep.both || sub === (isSeller ? RatingStep.seller : RatingStep.buyer) || actedBy === 'me'
  return hasRated ? 'rated' : 'rate'
}

/** Outcomes of requests, by `subOrderStatus`. */
const refundEnds: Record<number, CardStep> = { [RefundStep.refused]: 'refundRefused', [RefundStep.withdrawn]: 'refundWithdrawn' }
const addressEnds: Record<number, CardStep> = {
  [AddressStep.agreed]: 'addressAgreed',
  [AddressStep.refused]: 'addressRefused',
  [AddressStep.withdrawn]: 'addressWithdrawn',
}

const steps: Record<number, (reading: OrderView) => CardStep | undefined> = {
  [MessageCode.payment](card) {
    const { status, actedBy, isSeller, isOneSided } = card
    // As in the order lists, won auctions can't be rated.
    if (status === OrderStatus.done) return Number(card.data.sellType) === SellType.auction ? 'paid' : rating(card)
    if (status === OrderStatus.paid && card.sub === RefundStep.asked) return 'refunding'
    if (!isOneSided) return exchangeSteps[status]?.[actedBy]
    if (status === OrderStatus.paid) return isSeller ? 'ship' : 'remindShip'
    if (status === OrderStatus.shipped) return isSeller ? 'remindReceive' : 'receive'
    if (status >= OrderStatus.cancelled) return 'paid'
    return actedBy === 'nobody' && !isSeller ? 'pay' : undefined
  },
  [MessageCode.shipping]({ status, sub, actedBy, isSeller, isOneSided }) {
    if (!isOneSided && status === OrderStatus.shipped) return exchangeSteps[status]?.[actedBy]
    if (status >= OrderStatus.shipped) return 'shipped'
    if (sub === RefundStep.asked) return 'refunding'
    if (!isOneSided) return exchangeSteps[OrderStatus.paid]?.[actedBy]
    return actedBy === 'nobody' ? (isSeller ? 'ship' : 'remindShip') : undefined
  },
  [MessageCode.rating]: rating,
  [MessageCode.receipt]({ status, actedBy, isSeller, isOneSided }) {
    if (!isOneSided) return status === OrderStatus.shipped ? exchangeSteps[status]?.[actedBy] : undefined
    if (status > OrderStatus.shipped) return 'received'
    return actedBy === 'nobody' ? (isSeller ? 'remindReceive' : 'receive') : undefined
  },
  [MessageCode.refund]: ({ sub, data }) =>
    sub === RefundStep.asked ? (isMe(data.operatorUserId) ? 'withdrawRefund' : 'answerRefund') : refundEnds[sub],
  [MessageCode.address]: ({ sub, data }) =>
    sub === AddressStep.asked ? (isMe(data.applierId) ? 'withdrawAddress' : 'answerAddress') : addressEnds[sub],
}

/** The step that a card shows. `data`: from the newest message about the same order. */
export const cardStep = (code: number, data: CardData): CardStep | undefined => steps[code]?.(readOrder(data))

/** Key under which the newest state of the card's order or gift is stored; empty when the card has neither. */
export function stateKey(code: number, data: CardData): string {
  if (code === MessageCode.gift) return giftOf(data).orderNo ?? ''
  const { orderNo = '' } = data
  return orderNo && (code === MessageCode.pickup || code === MessageCode.address) ? `${orderNo}-${code}` : orderNo
}
