import { OrderStatus, refunding, type AuctionOrderQuery, type OrderListQuery, type OrderSearchBody } from '@/serve/order'

interface OrderTab {
  name: string
  status?: OrderStatus
  /** Those with a refund under way. */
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

/** The lists take several states … */
export const listFilter = ({ status, ofRefunds }: OrderTab): Pick<OrderListQuery, 'status' | 'refundStats'> => ({
  ...(status && { status: [status] }),
  ...(ofRefunds && { refundStats: [refunding] }),
})

/** … and the search takes one. */
export const searchFilter = ({ status, ofRefunds }: OrderTab): Pick<OrderSearchBody, 'status' | 'refundStatus'> => ({
  ...(status && { status }),
  ...(ofRefunds && { refundStatus: refunding }),
})

/** What a page's own filter adds to every question. */
export type OrderFilter = Pick<AuctionOrderQuery, 'wareconfigIds' | 'sellerKeyword' | 'orderNos'>
