import { dataOf } from '@/serve/operation'
import { orderApi, type OrderInfo } from '@/serve/order'
import { quietly } from '@/utils/request'

/** How an order stands now, asked for in the background; nothing when nobody can say. */
export const askOrder = async (orderNo: string, ask = quietly): Promise<OrderInfo | undefined> =>
  dataOf(await orderApi.getOrderDetail(orderNo, ask))
