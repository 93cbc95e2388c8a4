import type { IMMessage } from '@/platform/im'
import { isMe } from '@/utils/account'
import { dataOf, type CardData, type CardEntry } from '@/utils/cardData'

// What the backend posts into chats, on behalf of the person who acted. Ids and codes travel as numbers and as texts.

export const cardCodes = {
  control: -1,
  plan: 1,
  payment: 2,
  shipping: 3,
  rating: 4,
  refund: 5,
  pickup: 6,
  address: 7,
  receipt: 8,
  cancelled: 9,
  gift: 97,
  post: 98,
  cards: 99,
  groupTrade: 100,
  album: 101,
  arrived: 102,
} as const

type Posted = Pick<IMMessage, 'type' | 'attach' | 'from'>

export const codeOf = ({ attach }: Pick<IMMessage, 'attach'>) => Number(attach?.msgType)

export const cardsOf = ({ cardInfo = [] }: CardData) => cardInfo
export const giftOf = ({ cardInfo }: CardData): CardEntry => cardInfo?.[0] ?? {}

const isSet = (value: number | string | undefined) => value !== undefined && value !== '' && Number(value) !== 0

/** A line of text in the middle stands for it, by `getOrderNoticeText`. */
export function isTip(message: Posted): boolean {
  if (message.type !== 'custom' || !message.attach) return false
  const code = codeOf(message)
  const data = dataOf(message)
  if (code === cardCodes.cancelled || code >= cardCodes.arrived) return true
  if (code === cardCodes.shipping) return isSet(data.subOrderStatus) || !data.cardInfo
  if (code === cardCodes.refund) return Number(data.subOrderStatus) > 1
  if (code === cardCodes.gift) return data.opActionList?.[0]?.opMethod === 'del'
  return [cardCodes.payment, cardCodes.rating, cardCodes.address, cardCodes.receipt].some((one) => one === code) && isSet(data.subOrderStatus)
}

/** Some messages of the backend only change others, or tell the reader what they did themselves. */
export function isHidden(message: Posted & Pick<IMMessage, 'scene'>): boolean {
  if (message.type !== 'custom' || message.attach?.msgType === undefined) return false
  const code = codeOf(message)
  const data = dataOf(message)
  if (code === cardCodes.control) return true
  const ops = data.opActionList
  const isInGroup = message.scene === 'team'
  if (ops && !ops.some(({ opMethod }) => opMethod === 'add') && (isInGroup || code !== cardCodes.gift)) return true
  if (isInGroup) return false
  return (code === cardCodes.rating && Number(data.subOrderStatus) === 53) || (code === cardCodes.receipt && isMe(data.operatorUserId))
}

export const isWish = ({ pushInfo }: Pick<IMMessage, 'pushInfo'>) => pushInfo?.pushContent?.includes('想要') === true

/** What a card says at its end. `by`: who can do something about it now; `ends`: it goes on saying so whatever becomes of the order. */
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

/** Who has taken the step that is due, as the viewer sees it. */
type Done = 'nobody' | 'me' | 'other'

interface Reading {
  data: CardData
  status: number
  sub: number
  done: Done
  isSeller: boolean
  /** Only the buyer pays, only the seller ships. */
  isOneSided: boolean
}

function read(data: CardData): Reading {
  const isSeller = isMe(data.sellerUserId)
  const isBySeller = isSet(data.operatorUserId) && Number(data.operatorUserId) === Number(data.sellerUserId)
  const sellType = Number(data.sellType)
  return {
    data,
    status: Number(data.currentOrderStatus),
    sub: Number(data.subOrderStatus) || 0,
    done: isSet(data.operatorUserId) ? (isBySeller === isSeller ? 'me' : 'other') : 'nobody',
    isSeller,
    isOneSided: sellType === 2 || sellType === 7,
  }
}

/** Both sides of an exchange do the same: whoever has done it waits for the other. */
const mutual: Record<1 | 2 | 3, Record<Done, CardStep>> = {
  1: { nobody: 'pay', me: 'paid', other: 'pay' },
  2: { nobody: 'ship', me: 'remindShip', other: 'ship' },
  3: { nobody: 'receive', me: 'received', other: 'receive' },
}

function rating({ sub, done, isSeller }: Reading): CardStep {
  const hasRated = sub === 53 || sub === (isSeller ? 51 : 52) || done === 'me'
  return hasRated ? 'rated' : 'rate'
}

/** By `subOrderStatus`: how an application ended. */
const refundEnds: Record<number, CardStep> = { 2: 'refundRefused', 3: 'refundWithdrawn' }
const addressEnds: Record<number, CardStep> = { 1: 'addressAgreed', 2: 'addressRefused', 3: 'addressWithdrawn' }

const steps: Record<number, (reading: Reading) => CardStep | undefined> = {
  [cardCodes.payment](card) {
    const { status, done, isSeller, isOneSided } = card
    if (status === 4) return rating(card)
    if (!isOneSided) return status === 1 || status === 2 || status === 3 ? mutual[status][done] : undefined
    if (status === 2) return isSeller ? 'ship' : 'remindShip'
    if (status === 3) return isSeller ? 'remindReceive' : 'receive'
    if (status >= 5) return 'paid'
    return done === 'nobody' && !isSeller ? 'pay' : undefined
  },
  [cardCodes.shipping]({ status, sub, done, isSeller, isOneSided }) {
    if (!isOneSided && status === 3) return mutual[3][done]
    if (status >= 3) return 'shipped'
    if (sub === 1) return 'refunding'
    if (!isOneSided) return mutual[2][done]
    return done === 'nobody' ? (isSeller ? 'ship' : 'remindShip') : undefined
  },
  [cardCodes.rating]: rating,
  [cardCodes.receipt]({ status, done, isSeller, isOneSided }) {
    if (!isOneSided) return status === 3 ? mutual[3][done] : undefined
    if (status > 3) return 'received'
    return done === 'nobody' ? (isSeller ? 'remindReceive' : 'receive') : undefined
  },
  [cardCodes.refund]: ({ sub, data }) => (sub === 1 ? (isMe(data.operatorUserId) ? 'withdrawRefund' : 'answerRefund') : refundEnds[sub]),
  [cardCodes.address]: ({ sub, data }) => (sub === 0 ? (isMe(data.applierId) ? 'withdrawAddress' : 'answerAddress') : addressEnds[sub]),
}

/** `data`: of the newest message about the same order. */
export const cardStep = (code: number, data: CardData): CardStep | undefined => steps[code]?.(read(data))

/** Under which key the newest state of what a card is about is kept; empty for none. */
export function stateKey(code: number, data: CardData): string {
  if (code === cardCodes.gift) return giftOf(data).orderNo ?? ''
  const { orderNo = '' } = data
  return orderNo && (code === cardCodes.pickup || code === cardCodes.address) ? `${orderNo}-${code}` : orderNo
}
