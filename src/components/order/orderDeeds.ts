import type { CallOptions } from '@/serve/operation'
import { orderApi, OrderStatus, type OrderInfo } from '@/serve/order'
import { createMoneyAction } from '@/services/outcome'
import { currentUserId } from '@/utils/account'
import { RefundStep } from '@/utils/cardData'
import { askOrder } from './askOrder'
import { cancelRequest, orderState } from './orderState'
import { isExchange, readOrderData } from './readOrder'

interface DeedRules {
  /** What the user calls it. */
  name: string
  send(orderNo: string, options: CallOptions, code: string): ReturnType<typeof orderApi.cancelOrder>
  /** Whether an order that got no answer has taken it in. */
  hasHappened(order: OrderInfo): boolean
}

const isDone = ({ status }: OrderInfo) => status === OrderStatus.done
const isCancelled = ({ status }: OrderInfo) => status === OrderStatus.cancelled
const requestOf = (order: OrderInfo) => cancelRequest(order, readOrderData(order))

/** What moves an order on with a single request. */
const deeds = {
  receive: {
    name: '收货',
    send: (orderNo, options) => orderApi.confirmReceipt({ orderNo }, options),
    hasHappened: (order) => isDone(order) || orderState(order, currentUserId()) === 'receive.theirs',
  },
  handOver: {
    name: '自提',
    send: (orderNo, options, code) => orderApi.pickup({ orderNo, code }, options),
    hasHappened: (order) => isDone(order) || (isExchange(order) && Boolean(order.isMyStatus)),
  },
  cancel: {
    name: '取消',
    send: (orderNo, options) => orderApi.cancelOrder({ orderNo }, options),
    hasHappened: (order) => isCancelled(order) || requestOf(order) === 'asked',
  },
  withdrawCancel: {
    name: '操作',
    send: (orderNo, options) => orderApi.cancelReply({ orderNo, replyType: RefundStep.withdrawn }, options),
    hasHappened: (order) => !isCancelled(order) && !requestOf(order),
  },
  agreeCancel: {
    name: '退款',
    send: (orderNo, options) => orderApi.cancelReply({ orderNo, replyType: RefundStep.agreed }, options),
    hasHappened: isCancelled,
  },
} satisfies Record<string, DeedRules>

interface OrderDeed {
  deed: keyof typeof deeds
  order: OrderInfo
  /** To hand over in person: what the other side shows. */
  code?: string
}

/** One deed at a time. An order of which nobody knows how the last one ended is looked up before it takes another. */
export const createOrderMove = ({
  ownCaptcha,
  ...hooks
}: {
  ownCaptcha: boolean
  done: (deed: OrderDeed) => unknown
  refresh: () => unknown
}) =>
  createMoneyAction<OrderDeed>({
    name: ({ deed }) => deeds[deed].name,
    about: ({ order }) => order.orderNo,
    content: ({ deed }) => deed,
    send: ({ deed, order, code = '' }) => deeds[deed].send(order.orderNo, { ownCaptcha }, code),
    async hasHappened({ deed, order }) {
      const now = await askOrder(order.orderNo)
      return now && deeds[deed].hasHappened(now)
    },
    done: (_, deed) => hooks.done(deed),
    // Refused, most often, since the other side was faster. A captcha changes nothing.
    undone: (reply) => (reply?.resultCode === 429 ? undefined : hooks.refresh()),
  })
