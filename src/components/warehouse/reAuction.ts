/*
 * Holds the state labels of auction orders, their cancellation and the question to customer
 * service about one. Cancelling asks the user first, then passes the order number to a money
 * action, which can read the order's status to learn the outcome. The cancel function doesn't
 * consult `canCancel`, so that check is left to its caller.
 */
import type { StateTone } from '@/look/StateTag.vue'
import { confirm, toast } from '@/platform/dialogs'
import { orderApi, ReAuctionOrderStatus, type ReAuctionOrder } from '@/serve/order'
import { toQiyu } from '@/services/customerService'
import { createMoneyAction } from '@/services/outcome'
import { largePicture } from '@/utils/images'

// Orders that hand cards from the transfer warehouse over for auction.

export const reAuctionStates: Record<number, { text: string; tone: StateTone }> = {
  [ReAuctionOrderStatus.reviewed]: { text: '等待审核', tone: 'wait' },
  [ReAuctionOrderStatus.quoted]: { text: '等待我确认报价', tone: 'go' },
  [ReAuctionOrderStatus.cancelled]: { text: '已取消', tone: 'over' },
  [ReAuctionOrderStatus.confirmed]: { text: '等待打款', tone: 'wait' },
  [ReAuctionOrderStatus.paidOut]: { text: '已打款', tone: 'over' },
}

/**
 * Possible during review and while the quote awaits the user's answer. A confirmed order is
 * already waiting for its payout and can't be cancelled.
 */
export const canCancel = ({ orderStatus }: Pick<ReAuctionOrder, 'orderStatus'>) =>
  orderStatus === ReAuctionOrderStatus.reviewed || orderStatus === ReAuctionOrderStatus.quoted

/** Cancels such an order after a confirmation. Also calls `refresh` after a refusal, because the order has changed. */
export function createReAuctionCancel(refresh: () => unknown) {
  const cancel = createMoneyAction({
    name: '取消',
    subject: (orderNo: string) => orderNo,
    send: (orderNo) => orderApi.removeReAuction({ orderNo }),
    // One entry per page is enough, since only the status of the order is used. Undefined means
    // that it couldn't be read.
    async hasHappened(orderNo) {
      const reply = await orderApi.wareReAuctionDetail({ orderNo, pageNumber: 1, pageSize: 1 })
      return reply?.resultCode === 200 && reply.data ? reply.data.orderStatus === ReAuctionOrderStatus.cancelled : undefined
    },
    async done() {
      toast('取消成功')
      await refresh()
    },
    failed: refresh,
  })
  // After a no, nothing is sent and `refresh` isn't called.
  return async (orderNo: string) => {
    if (await confirm({ content: '取消订单,卡片不会上拍,将退回您的中转仓,确认取消？' })) await cancel(orderNo)
  }
}

export const askAboutReAuction = ({ orderNo, cardCount, picture }: { orderNo: string; cardCount: number; picture?: string }) =>
  toQiyu({ title: '中转仓上拍单', picture: largePicture(picture), desc: `共${cardCount}张卡`, show: 1, cardType: 1, orderId: orderNo })
