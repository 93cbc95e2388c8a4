import { dataOf, type LoadOptions } from '@/serve/operation'
import { orderApi, type OrderInfo } from '@/serve/order'
import { pageOptions } from '@/serve/request'
import { isOpenOrder } from './orderState'

/** How an order stands now, asked for in the background; nothing when nobody can say. */
export const askOrder = async (orderNo: string, loadOptions = pageOptions): Promise<OrderInfo | undefined> =>
  dataOf(await orderApi.getOrderDetail(orderNo, loadOptions))

/** For lists: an order that has left its tab, as it stands now. One that is over stays as it is. */
export const findOrder = (order: OrderInfo, loadOptions: LoadOptions) =>
  isOpenOrder(order) ? orderApi.getOrderDetail(order.orderNo, loadOptions) : undefined
