import { plainName, type IMMessage } from '@/platform/im'
import { isMe } from './account'
import { dataOf, type CardData } from './cardData'

// What the backend's cards about orders say, worded for whoever reads them.

type Captioned = Pick<IMMessage, 'from' | 'pushInfo'> & Partial<Pick<IMMessage, 'fromNick' | 'scene'>>

/** The backend words a caption for whoever it posts on behalf of; the other side reads it turned round, and a group who it was. */
export function captionOf({ from, fromNick, scene, pushInfo }: Captioned): string {
  const caption = pushInfo?.pushContent ?? ''
  if (scene === 'team' && fromNick && !isMe(from)) return caption.replaceAll('我', plainName(fromNick))
  return isMe(from) ? caption : caption.replaceAll('我', '对方').replaceAll('您', '对方').replaceAll('等待对方', '等待您')
}

interface Reader {
  /** The card was posted on the reader's behalf. */
  mine: boolean
  caption: string
}

type Wording = (notice: CardData, reader: Reader) => string | undefined

const isIt = (value: unknown, code: number) => value !== '' && Number(value) === code

const rateText: Wording = ({ subOrderStatus, sellerUserId }) => {
  const isSeller = isMe(sellerUserId)
  if (isIt(subOrderStatus, 51)) return `${isSeller ? '我' : '对方'}已经评价`
  if (isIt(subOrderStatus, 52)) return `${isSeller ? '对方' : '我'}已经评价`
  // Both sides.
  if (isIt(subOrderStatus, 53)) return '已评价'
  return '订单待评价'
}

/** `applierId` asked for the refund, and the other side agrees. */
const refundText: Wording = ({ subOrderStatus, applierId }, { caption }) => {
  const isOthers = Boolean(applierId) && !isMe(applierId)
  if (isIt(subOrderStatus, 2)) return isMe(applierId) ? '已拒绝对方退款' : '对方不同意您退款'
  if (isIt(subOrderStatus, 3)) return isOthers ? '对方已撤销退款' : '我已撤销退款'
  if (isIt(subOrderStatus, 5)) return isOthers ? '我已同意退款' : '对方已同意退款'
  return caption
}

/** By step: of an applicant's own change, of the other side's, and where nobody knows whose it is. */
const addressTexts: Record<number, [mine: string, others: string, unknown: string]> = {
  1: ['地址已修改', '已同意对方修改地址', '已修改地址'],
  2: ['对方不同意您修改地址', '已拒绝对方修改地址', '拒绝修改地址'],
  3: ['已撤销申请修改地址', '对方已撤销申请修改地址', '已撤销申请修改地址'],
}

const addressText: Wording = ({ subOrderStatus, applierId }, { caption }) => {
  if (!subOrderStatus) return undefined
  const [mine, others, unknown] = addressTexts[Number(subOrderStatus)] ?? [caption, caption, caption]
  return applierId ? (isMe(applierId) ? mine : others) : unknown
}

const wordings: Record<number, Wording> = {
  2: ({ operatorUserId, subOrderStatus }, { mine, caption }) => (operatorUserId ? caption : subOrderStatus ? (mine ? '已提醒对方付款' : '对方提醒你付款') : undefined),
  3({ subOrderStatus, currentOrderStatus, operatorUserId, sellType }, { mine, caption }) {
    if (subOrderStatus || isIt(currentOrderStatus, 2)) return mine ? '已提醒对方发货' : '对方提醒你发货'
    if (operatorUserId) return isMe(operatorUserId) ? '我已经发货' : '对方已发货'
    return isIt(sellType, 2) ? caption : '等待双方发货'
  },
  4: rateText,
  5: refundText,
  7: addressText,
  8({ subOrderStatus, operatorUserId }, { mine, caption }) {
    if (subOrderStatus) return mine ? '已提醒对方收货' : '对方提醒你收货'
    if (operatorUserId) return isMe(operatorUserId) ? '我已经收货' : '对方已经收货'
    return caption
  },
  9({ applierId }, { caption }) {
    if (!caption.includes('用户取消订单')) return caption
    return applierId ? (isMe(applierId) ? '我已取消订单' : '对方已取消订单') : '已经取消订单'
  },
  102({ operatorUserId, sellType, sellerUserId }, { caption }) {
    if (operatorUserId) return `${isMe(operatorUserId) ? '您的商品' : '对方商品'}${caption}`
    return sellType === 4 && sellerUserId !== 7 ? caption : '双方商品已经到中转站'
  },
  103({ bidUserId }, { mine, caption }) {
    if (caption !== '交易已经关闭' || !bidUserId) return undefined
    if (mine) return isMe(bidUserId) ? '我已撤回交易方案' : '我方已拒绝交易请求'
    return isMe(bidUserId) ? '很遗憾，对方未接受本次交易' : '对方撤回了交易方案'
  },
}

/** The line that stands for the backend's card about an order, worded for the signed-in user. */
export function getOrderNoticeText({ msg }: { msg: Captioned & Pick<IMMessage, 'attach'> }): string {
  const caption = captionOf(msg)
  return wordings[Number(msg.attach?.msgType)]?.(dataOf(msg), { mine: isMe(msg.from), caption }) ?? (caption || '收到一条通知')
}
