import { briefName, type IMMessage } from '@/platform/im'
import { officialSeller, OrderStatus, SellType } from '@/serve/records/order'
import { isMe } from '@/utils/account'
import { AddressStep, cardDataOf, MessageCode, RatingStep, RefundStep, type CardData } from '@/utils/cardData'
import { isOneWay } from './serverCard'

// Texts of the backend's order cards, from the reader's point of view.

type Captioned = Pick<IMMessage, 'from' | 'pushInfo'> & Partial<Pick<IMMessage, 'fromNick' | 'scene'>>

/** Captions are written from the sender's point of view. For others, "我" becomes the sender's name in groups, else "对方". */
export function captionOf({ from, fromNick, scene, pushInfo }: Captioned): string {
  const caption = pushInfo?.pushContent ?? ''
  if (scene === 'team' && fromNick && !isMe(from)) return caption.replaceAll('我', briefName(fromNick))
  return isMe(from) ? caption : caption.replaceAll('我', '对方').replaceAll('您', '对方').replaceAll('等待对方', '等待您')
}

interface Reader {
  /** The card was posted on the reader's behalf. */
  mine: boolean
  caption: string
}

type Wording = (notice: CardData, reader: Reader) => string | undefined

const hasCode = (value: unknown, code: number) => value !== '' && Number(value) === code

const rateText: Wording = ({ subOrderStatus, sellerUserId }) => {
  const isSeller = isMe(sellerUserId)
  if (hasCode(subOrderStatus, RatingStep.seller)) return `${isSeller ? '我' : '对方'}已经评价`
  if (hasCode(subOrderStatus, RatingStep.buyer)) return `${isSeller ? '对方' : '我'}已经评价`
  if (hasCode(subOrderStatus, RatingStep.both)) return '已评价'
  return '订单待评价'
}

/** `applierId`: who requested the refund. The other side accepts or refuses. */
const refundText: Wording = ({ subOrderStatus, applierId }, { caption }) => {
  const isOthers = Boolean(applierId) && !isMe(applierId)
  if (hasCode(subOrderStatus, RefundStep.refused)) return isMe(applierId) ? '已拒绝对方退款' : '对方不同意您退款'
  if (hasCode(subOrderStatus, RefundStep.withdrawn)) return isOthers ? '对方已撤销退款' : '我已撤销退款'
  if (hasCode(subOrderStatus, RefundStep.agreed)) return isOthers ? '我已同意退款' : '对方已同意退款'
  return caption
}

/** By step: texts for a request by the reader, by the other side, and without a known applicant. */
const addressTexts: Record<number, [mine: string, others: string, unknown: string]> = {
  [AddressStep.agreed]: ['地址已修改', '已同意对方修改地址', '已修改地址'],
  [AddressStep.refused]: ['对方不同意您修改地址', '已拒绝对方修改地址', '拒绝修改地址'],
  [AddressStep.withdrawn]: ['已撤销申请修改地址', '对方已撤销申请修改地址', '已撤销申请修改地址'],
}

const addressText: Wording = ({ subOrderStatus, applierId }, { caption }) => {
  if (!subOrderStatus) return undefined
  const [mine, others, unknown] = addressTexts[Number(subOrderStatus)] ?? [caption, caption, caption]
  return applierId ? (isMe(applierId) ? mine : others) : unknown
}

const wordings: Record<number, Wording> = {
  [MessageCode.payment]: ({ operatorUserId, subOrderStatus }, { mine, caption }) =>
    operatorUserId ? caption : subOrderStatus ? (mine ? '已提醒对方付款' : '对方提醒你付款') : undefined,
  [MessageCode.shipping]({ subOrderStatus, currentOrderStatus, operatorUserId, sellType }, { mine, caption }) {
    if (subOrderStatus || hasCode(currentOrderStatus, OrderStatus.paid)) return mine ? '已提醒对方发货' : '对方提醒你发货'
    if (operatorUserId) return isMe(operatorUserId) ? '我已经发货' : '对方已发货'
    return isOneWay({ sellType }) ? caption : '等待双方发货'
  },
  [MessageCode.rating]: rateText,
  [MessageCode.refund]: refundText,
  [MessageCode.address]: addressText,
  [MessageCode.receipt]({ subOrderStatus, operatorUserId }, { mine, caption }) {
    if (subOrderStatus) return mine ? '已提醒对方收货' : '对方提醒你收货'
    if (operatorUserId) return isMe(operatorUserId) ? '我已经收货' : '对方已经收货'
    return caption
  },
  [MessageCode.cancelled]({ applierId }, { caption }) {
    if (!caption.includes('用户取消订单')) return caption
    return applierId ? (isMe(applierId) ? '我已取消订单' : '对方已取消订单') : '已经取消订单'
  },
  [MessageCode.arrived]({ operatorUserId, sellType, sellerUserId }, { caption }) {
    if (operatorUserId) return `${isMe(operatorUserId) ? '您的商品' : '对方商品'}${caption}`
    return sellType === SellType.auction && sellerUserId !== officialSeller ? caption : '双方商品已经到中转站'
  },
  [MessageCode.planClosed]({ bidUserId }, { mine, caption }) {
    if (caption !== '交易已经关闭' || !bidUserId) return undefined
    if (mine) return isMe(bidUserId) ? '我已撤回交易方案' : '我方已拒绝交易请求'
    return isMe(bidUserId) ? '很遗憾，对方未接受本次交易' : '对方撤回了交易方案'
  },
}

/** One-line text of an order card, from the signed-in user's point of view. */
export function getOrderNoticeText({ msg }: { msg: Captioned & Pick<IMMessage, 'attach'> }): string {
  const caption = captionOf(msg)
  return wordings[Number(msg.attach?.msgType)]?.(cardDataOf(msg), { mine: isMe(msg.from), caption }) ?? (caption || '收到一条通知')
}
