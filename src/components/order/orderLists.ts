import { OrderStatus, refunding, type AuctionOrderQuery, type OrderListQuery, type OrderSearchBody } from '@/serve/order'

interface OrderTab {
  name: string
  status?: OrderStatus
  /** Only orders with a pending refund. */
  ofRefunds?: true
}

export const orderTabs: readonly OrderTab[] = [
  { name: '全部' },
  { name: '待付款', status: OrderStatus.unpaid },
  { name: '待发货', status: OrderStatus.paid },
  { name: '待收货', status: OrderStatus.shipped },
  { name: '已完成', status: OrderStatus.done },
  { name: '已取消', status: OrderStatus.cancelled },
  { name: '退款中', ofRefunds: true },
]

export const unpaidTab = 1
export const shippedTab = 3

/** The list requests take several states, the search only one. */
export const listFilter = ({ status, ofRefunds }: OrderTab): Pick<OrderListQuery, 'status' | 'refundStats'> => ({
  ...(status && { status: [status] }),
  ...(ofRefunds && { refundStats: [refunding] }),
})

export const searchFilter = ({ status, ofRefunds }: OrderTab): Pick<OrderSearchBody, 'status' | 'refundStatus'> => ({
  ...(status && { status }),
  ...(ofRefunds && { refundStatus: refunding }),
})

/** The fields that a page's filter adds to each request. */
export type OrderFilter = Pick<AuctionOrderQuery, 'wareconfigIds' | 'sellerKeyword' | 'orderNos'>
