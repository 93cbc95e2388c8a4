import { OrderStatus } from '@/serve/order'
import { MessageCode } from '@/utils/cardData'
import { accounts } from '../accounts'
import { postCustomMessage } from '../chat'
import { otherOf, type Order } from '.'

interface Notice {
  /** Who did it. */
  by: number
  /** Who has taken the step that is due: without it, the same. */
  operatorUserId?: number
  /** Who has asked for what this answers: without it, the same. */
  applierId?: number
  about: 'payment' | 'shipping' | 'rating' | 'refund' | 'address' | 'receipt' | 'cancelled'
  /** Worded for that side. */
  text: string
  /** Its meaning depends on the step; any value makes a reminder of payment, shipping and receipt. */
  subOrderStatus?: number
  /** Of a change of address. */
  jsonData?: string
  /** An older card of the chat that holds no longer. */
  withdraws?: { opMethod: string; msgID: string; title?: string }
}

/** Each step of an order shows in the chat of its two sides, if both are people. */
export function postNotice(
  order: Order,
  { by, operatorUserId = by, applierId = by, about, text, subOrderStatus, jsonData, withdraws }: Notice,
) {
  const other = otherOf(order, by)
  if (!accounts.has(by) || !accounts.has(other)) return
  const cards = [
    ...(order.sellerCabinetBrief ?? []).map((card) => ({ ...card, userId: order.sellerId })),
    ...(order.buyerCabinetBrief ?? []).map((card) => ({ ...card, userId: order.buyerId })),
  ]
  const data = {
    orderNo: order.orderNo,
    sellType: order.sellType,
    sellerUserId: order.sellerId,
    currentOrderStatus: order.status,
    subOrderStatus,
    operatorUserId,
    applierId: about === 'cancelled' || about === 'refund' || about === 'address' ? applierId : undefined,
    jsonData,
    cardInfo: cards,
    ...(order.status !== OrderStatus.cancelled && { opActionList: [{ opMethod: 'add' }, ...(withdraws ? [withdraws] : [])] }),
  }
  postCustomMessage({ from: by, to: other, msgType: MessageCode[about], data, pushContent: text })
}
