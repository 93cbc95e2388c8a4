import { orderApi, type OrderInfo } from '@/serve/order'

/** How an order stands now, asked for in the background; nothing when nobody can say. */
export async function askOrder(orderNo: string): Promise<OrderInfo | undefined> {
  const reply = await orderApi.getOrderDetail(orderNo, { hideLoading: true })
  return reply?.resultCode === 200 ? reply.data : undefined
}
