import { dataOf, type LoadOptions } from '@/serve/operation'
import { orderApi, type OrderInfo } from '@/serve/order'
import { pageOptions } from '@/serve/request'
import { isOpenOrder } from './orderState'

/** Reads an order in the background. Returns undefined when the request failed. */
export const fetchOrder = async (orderNo: string, loadOptions = pageOptions): Promise<OrderInfo | undefined> =>
  dataOf(await orderApi.getOrderDetail(orderNo, loadOptions))

/** Reads an order that is no longer in its list. Finished orders don't change, so they are not requested. */
export const fetchUnlistedOrder = (order: OrderInfo, loadOptions: LoadOptions) =>
  isOpenOrder(order) ? orderApi.getOrderDetail(order.orderNo, loadOptions) : undefined
