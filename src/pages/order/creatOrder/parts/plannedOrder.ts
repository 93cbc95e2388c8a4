import { deliveryOptions } from '@/components/order/deliveryChoice'
import { isOffer } from '@/components/order/readOrder'
import { toast } from '@/platform/dialogs'
import { dataOf } from '@/serve/operation'
import { orderApi, OrderStatus, type FeeDetail, type OrderInfo } from '@/serve/order'

/** A purchase that was agreed upon. Both records may be JSON text. */
export interface PrePayOrderData {
  /** The plan in the chat, or the listed card's offer. */
  negociationId?: number | string
  toUserId?: number | string
  feeDetail: FeeDetail | string
  orderInfo: OrderInfo | string
}

/** An order that was made, though nobody heard of it: the unpaid one over the same card, with the same person. Empty when there is none, nothing when nobody can say. */
async function findUnpaid(toUserId: number, planned: OrderInfo): Promise<string | undefined> {
  const reply = await orderApi.getOrderList({ type: 2, status: [OrderStatus.unpaid], pageNumber: 1, pageSize: 20 })
  if (reply?.resultCode !== 200) return undefined
  const card = planned.sellerCabinetBrief?.[0]?.cabinetId
  const holdsIt = ({ cabinetBrief, sellerCabinetBrief }: OrderInfo) =>
    [...(sellerCabinetBrief ?? []), ...(cabinetBrief ?? [])].some(({ cabinetId }) => cabinetId === card)
  return (
    reply.data?.orders?.find((order) => [Number(order.sellerId), Number(order.buyerId)].includes(toUserId) && holdsIt(order))?.orderNo ?? ''
  )
}

const idsOf = (cards: OrderInfo['buyerCabinetBrief']) => (cards ?? []).map(({ cabinetId }) => Number(cabinetId)).sort((a, b) => a - b)
/** What the payer agrees to besides the price: the other side may have changed it a moment before. */
export const termsOf = (order: OrderInfo) =>
  JSON.stringify([
    idsOf(order.sellerCabinetBrief),
    idsOf(order.buyerCabinetBrief),
    Number(order.buyerMargin) || 0,
    Number(order.sellerMargin) || 0,
    deliveryOptions(order),
  ])

/** Makes the order of a plan and tells its number; nothing when there is none, which the user has been told. */
export function createOrderMaker() {
  /** The last request got no reply: the order may be there. */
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
    const earlier = isUnknown ? await lookUp(toUserId, planned) : ''
    if (earlier !== '') return earlier
    const reply = await (isOffer(planned)
      ? orderApi.payQuoteItem({ auctionOfferID: planId })
      : orderApi.submitOrder({ negociationId: planId }))
    // One that is refused may be there already: from before a reload, or from the account's other phone.
    const orderNo = dataOf(reply)?.orderNo || (await lookUp(toUserId, planned))
    // Its message is nothing but the ids of those cards.
    const isGone = reply?.resultCode === 801 && !isOffer(planned)
    if (!orderNo && !isUnknown) toast(isGone ? '存在无法交易的卡片' : reply?.message || '生成订单号失败')
    return orderNo || undefined
  }
}
