import { dataOf } from '@/serve/operation'
import { orderApi, type OrderInfo } from '@/serve/order'

/** How an order stands now, asked for in the background; nothing when nobody can say. */
export const askOrder = async (orderNo: string): Promise<OrderInfo | undefined> =>
  dataOf(await orderApi.getOrderDetail(orderNo, { hideLoading: true }))
