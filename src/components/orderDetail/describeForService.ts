import { cardTotal } from '@/components/order/orderAmounts'
import { receivedCards, dearestCard, sideOf } from '@/components/order/readOrder'
import type { ServiceProduct } from '@/platform/im'
import type { OrderInfo } from '@/serve/order'
import { picturesOf, thumbnail } from '@/utils/images'

/** Describes an order for customer service by the most expensive card that the user receives. */
export function describeForService(order: OrderInfo, me: number): ServiceProduct {
  const side = sideOf(order, me) ?? 'seller'
  const card = dearestCard(receivedCards(order, side).own)
  return {
    title: '订单详情',
    picture: thumbnail(picturesOf(card?.imgs)[0]),
    desc: card?.title ?? '',
    note: `￥${cardTotal(order, side)}`,
    show: 1,
    cardType: 0,
    goodsId: order.orderNo,
    orderId: order.orderNo,
  }
}
