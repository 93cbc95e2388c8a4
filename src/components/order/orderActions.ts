import type { CallOptions } from '@/serve/operation'
import { orderApi, OrderStatus, type OrderInfo } from '@/serve/order'
import { createMoneyAction } from '@/services/outcome'
import { currentUserId } from '@/utils/account'
import { RefundStep } from '@/utils/cardData'
import { fetchOrder } from './fetchOrder'
import { cancelRequest, orderState } from './orderState'
import { isExchange, readOrderData } from './readOrder'

interface ActionRules {
  /** The action's name in messages to the user. */
  name: string
  send(orderNo: string, options: CallOptions, code: string): ReturnType<typeof orderApi.cancelOrder>
  /** Checks a reloaded order after a request without a response. */
  hasHappened(order: OrderInfo): boolean
}

const isDone = ({ status }: OrderInfo) => status === OrderStatus.done
const isCancelled = ({ status }: OrderInfo) => status === OrderStatus.cancelled
const requestOf = (order: OrderInfo) => cancelRequest(order, readOrderData(order))

/** Actions that change an order with a single request. */
const actions = {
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
} satisfies Record<string, ActionRules>

interface OrderAction {
  action: keyof typeof actions
  order: OrderInfo
  /** The other side's pickup code, for `handOver`. */
  code?: string
}

/** Sends one action at a time. When a request got no response, its order is looked up before the next action. */
export const createOrderAction = ({
  ownCaptcha,
  ...hooks
}: {
  ownCaptcha: boolean
  done: (action: OrderAction) => unknown
  refresh: () => unknown
}) =>
  createMoneyAction<OrderAction>({
    name: ({ action }) => actions[action].name,
    subject: ({ order }) => order.orderNo,
    content: ({ action }) => action,
    send: ({ action, order, code = '' }) => actions[action].send(order.orderNo, { ownCaptcha }, code),
    async hasHappened({ action, order }) {
      const now = await fetchOrder(order.orderNo)
      return now && actions[action].hasHappened(now)
    },
    done: (_, action) => hooks.done(action),
    // A refusal mostly means that the other side acted first: reload. 429 only asks for a captcha.
    failed: (reply) => (reply?.resultCode === 429 ? undefined : hooks.refresh()),
  })
