import { dataOf, type Ask } from '@/serve/operation'
import { orderApi, type OrderInfo } from '@/serve/order'
import { quietly } from '@/serve/request'
import { isOpenOrder } from './orderState'

/** How an order stands now, asked for in the background; nothing when nobody can say. */
export const askOrder = async (orderNo: string, ask = quietly): Promise<OrderInfo | undefined> =>
  dataOf(await orderApi.getOrderDetail(orderNo, ask))

/** For lists: an order that has left its tab, as it stands now. One that is over stays as it is. */
export const findOrder = (order: OrderInfo, ask: Ask) => (isOpenOrder(order) ? orderApi.getOrderDetail(order.orderNo, ask) : undefined)
