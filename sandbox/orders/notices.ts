import { OrderStatus } from '@/serve/order'
import { MessageCode } from '@/utils/cardData'
import { accounts } from '../accounts'
import { postCustomMessage } from '../chat'
import { otherOf, type Order } from '.'

interface Notice {
  /** User who has performed the step. */
  by: number
  /** The order's `operatorUserId` after the step. Default: `by`. */
  operatorUserId?: number
  /** User who has made the request that this notice answers. Default: `by`. */
  applierId?: number
  about: 'payment' | 'shipping' | 'rating' | 'refund' | 'address' | 'receipt' | 'cancelled'
  /** Worded from the point of view of `by`. */
  text: string
  /** The meaning depends on `about`. For payment, shipping and receipt, a value marks the notice as a reminder. */
  subOrderStatus?: number
  /** The address change, as JSON. */
  jsonData?: string
  /** An outdated card in the chat to withdraw. */
  withdraws?: { opMethod: string; msgID: string; title?: string }
}

/** Posts a step of an order into the chat of buyer and seller, if both have accounts. */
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
