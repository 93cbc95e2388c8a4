import { describeCards } from '@/components/card/cardRules'
import { deliveryOptions } from '@/components/order/deliveryChoice'
import { isOffer } from '@/components/order/readOrder'
import { toast } from '@/platform/dialogs'
import { dataOf } from '@/serve/operation'
import { orderApi, OrderStatus, type FeeDetail, type OrderInfo } from '@/serve/order'

/** An agreed purchase without an order yet. `feeDetail` and `orderInfo` can be JSON text. */
export interface PrePayOrderData {
  /** Id of the trade proposal in the chat, or the `offerId` of a listed card. */
  negociationId?: number | string
  toUserId?: number | string
  feeDetail: FeeDetail | string
  orderInfo: OrderInfo | string
}

/**
 * Looks for an order that exists although its response was lost: an unpaid one for the same card with the same person. Returns ""
 * if there is none, and undefined if the request failed.
 */
async function findUnpaid(toUserId: number, planned: OrderInfo): Promise<string | undefined> {
  const reply = await orderApi.getOrderList({ type: 2, status: [OrderStatus.unpaid], pageNumber: 1, pageSize: 20 })
  if (reply?.resultCode !== 200) return undefined
  const card = planned.sellerCabinetBrief?.[0]?.cabinetId
  const hasCard = ({ cabinetBrief, sellerCabinetBrief }: OrderInfo) =>
    [...(sellerCabinetBrief ?? []), ...(cabinetBrief ?? [])].some(({ cabinetId }) => cabinetId === card)
  return (
    reply.data?.orders?.find((order) => [Number(order.sellerId), Number(order.buyerId)].includes(toUserId) && hasCard(order))?.orderNo ?? ''
  )
}

/** The terms that the payer agrees to, except for the price. The other side may change them at any time. */
export const termsOf = (order: OrderInfo) =>
  JSON.stringify([
    describeCards(order.sellerCabinetBrief),
    describeCards(order.buyerCabinetBrief),
    Number(order.buyerMargin) || 0,
    Number(order.sellerMargin) || 0,
    deliveryOptions(order),
  ])

/** Returns a function that creates a planned order and returns its number. On failure it shows a toast and returns undefined. */
export function createOrderMaker() {
  /** The last request got no response: the order may exist. */
  let isUnknown = false

  async function lookUp(toUserId: number, planned: OrderInfo) {
    const found = await findUnpaid(toUserId, planned)
    isUnknown = found === undefined
    if (isUnknown) toast('网络异常，请重试')
    return found
  }

  return async (plan: PrePayOrderData | undefined, planned: OrderInfo | undefined): Promise<string | undefined> => {
    const planId = Number(plan?.negociationId)
    const toUserId = Number(plan?.toUserId)
    if (!planned || !planId || !toUserId) return void toast('获取交易信息失败')
    const existing = isUnknown ? await lookUp(toUserId, planned) : ''
    if (existing !== '') return existing
    const reply = await (isOffer(planned)
      ? orderApi.payQuoteItem({ auctionOfferID: planId })
      : orderApi.submitOrder({ negociationId: planId }))
    // After a refusal, the order may already exist: created before a reload, or on the account's other phone.
    const orderNo = dataOf(reply)?.orderNo || (await lookUp(toUserId, planned))
    // The message of this code contains only the ids of unavailable cards.
    const hasUnavailableCards = reply?.resultCode === 801 && !isOffer(planned)
    if (!orderNo && !isUnknown) toast(hasUnavailableCards ? '存在无法交易的卡片' : reply?.message || '生成订单号失败')
    return orderNo || undefined
  }
}
