import type { StateTone } from '@/look/StateTag.vue'
import { DeliveryType, OrderStatus, refunding, SellType, type OrderInfo } from '@/serve/order'
import { cancelRequest, hasRated, orderState, type OrderState } from './orderState'
import { isAuction, isExchange, isOfficial, readOrderData, sideOf } from './readOrder'

// Texts about orders. Lists and detail pages word the same state differently.

/** The list of orders for which the user sends cards, or receives them. */
export const OrderListSide = { sent: 1, received: 2 } as const
export type OrderListSide = (typeof OrderListSide)[keyof typeof OrderListSide]

/** Reads the `type` of a page's query. */
export const readOrderSide = (type: unknown): OrderListSide =>
  Number(type) === OrderListSide.sent ? OrderListSide.sent : OrderListSide.received

const { sent, received } = OrderListSide

type TextBySide = { [Side in OrderListSide]: string }

const rowTexts: Partial<Record<OrderStatus, TextBySide>> = {
  [OrderStatus.unpaid]: { [sent]: '等待对方付款', [received]: '等待付款' },
  [OrderStatus.paid]: { [sent]: '等待发货', [received]: '等待对方发货' },
  [OrderStatus.shipped]: { [sent]: '等待对方收货', [received]: '等待收货' },
  [OrderStatus.done]: { [sent]: '订单完成', [received]: '订单完成' },
  [OrderStatus.cancelled]: { [sent]: '订单已取消', [received]: '订单已取消' },
  [OrderStatus.irregularHandled]: { [sent]: '异常单(客服已处理)', [received]: '异常单(客服已处理)' },
  [OrderStatus.irregular]: { [sent]: '异常单(等待客服处理)', [received]: '异常单(等待客服处理)' },
}

/** The state in the head of a row. In an exchange it depends on whose turn it is, not on the list. */
export function rowStatusText(order: OrderInfo, list: OrderListSide, me: number): string {
  const stage = stageOf[order.status]
  if (isExchange(order) && stage !== undefined && taskNames[stage])
    return `等待${orderState(order, me).endsWith('.theirs') ? '对方' : ''}${taskNames[stage]}`
  const text = rowTexts[order.status]?.[list]
  if (text) return text
  if (order.refundStats !== refunding) return ''
  return list === OrderListSide.sent ? '等待退款' : '等待对方退款'
}

/** The colour shows whose turn it is. */
export function stateTone(state: OrderState): StateTone {
  if (state.endsWith('.theirs')) return 'wait'
  if (state === 'irregular') return 'bad'
  return state.includes('.') || state === 'confirm' ? 'go' : 'over'
}

export interface OrderProgress {
  title: string
  steps: string[]
  /** Index of the current step. */
  active: number
}

const stageOf: Partial<Record<OrderStatus, number>> = {
  [OrderStatus.unpaid]: 0,
  [OrderStatus.paid]: 1,
  [OrderStatus.shipped]: 2,
  [OrderStatus.done]: 3,
}
const taskNames = ['付款', '发货', '收货']
const actingSides = ['买家', '卖家', '买家']
const turnTexts = { mine: '我方', both: '双方', theirs: '对方' }
const endTitles: Partial<Record<OrderState, string>> = {
  cancelled: '交易已取消',
  irregular: '异常单(等待客服处理)',
  irregularHandled: '异常单(客服已处理)',
}

/** The title and step of an exchange name who has to act. */
function exchangeText(state: OrderState, stage: number) {
  const turn = state.split('.')[1] as keyof typeof turnTexts
  return `等待${turnTexts[turn]}${taskNames[stage]}`
}

/** Adds the step of the transfer warehouse. It is finished when all parcels have arrived there. */
function addWarehouseStep(order: OrderInfo, { title, steps, active }: OrderProgress): OrderProgress {
  const { warehouseBuyerStatus = 0, warehouseSellerStatus = 0 } = readOrderData(order)
  const legs = [warehouseBuyerStatus > 0, warehouseSellerStatus > 0]
  const hasArrived = order.sellType === SellType.sale ? legs.some(Boolean) : legs.every(Boolean)
  const isPast = active > 2 || (active === 2 && hasArrived)
  return { title, steps: [...steps.slice(0, 2), '中转仓', ...steps.slice(2)], active: active + Number(isPast) }
}

/** The title and steps at the head of a detail page. Cancelled and irregular orders have no steps. */
export function orderProgress(order: OrderInfo, me: number): OrderProgress {
  const state = orderState(order, me)
  const stage = stageOf[order.status]
  if (stage === undefined) return { title: endTitles[state] ?? '', steps: [], active: 0 }

  const data = readOrderData(order)
  const isRated = hasRated(data, sideOf(order, me) ?? 'seller')
  const isSingleAuction = order.sellType === SellType.auction
  const steps = taskNames.map((name, index) => (index < stage ? `已${name}` : `待${name}`))
  const progress = { title: `等待${actingSides[stage]}${taskNames[stage]}`, steps, active: stage }

  if (stage < 3) {
    if (!isSingleAuction) steps.push('待评价')
    const request = stage === 1 ? cancelRequest(order, data) : undefined
    if (request) progress.title = request === 'asked' ? '我方申请取消订单，等待对方同意' : '对方申请取消订单，等待我方同意'
    else if (isExchange(order)) progress.title = steps[stage] = exchangeText(state, stage)
  } else {
    steps.push(isRated ? '已评价' : isSingleAuction ? '已完成' : '待评价')
    if (isRated) progress.title = isExchange(order) ? '已评价' : '交易已完成'
    else progress.title = isSingleAuction ? '交易完成' : '交易完成待评价'
  }
  return order.diliveryType === DeliveryType.warehouse ? addWarehouseStep(order, progress) : progress
}

const officialDelivery: Record<DeliveryType, string> = {
  [DeliveryType.mail]: '邮寄',
  [DeliveryType.pickup]: '自提',
  [DeliveryType.warehouse]: '中转',
  [DeliveryType.prepaidLand]: '寄付',
  [DeliveryType.storage]: '寄存(中转仓)',
  [DeliveryType.collectLand]: '到付',
  [DeliveryType.prepaidAir]: '寄付',
  [DeliveryType.collectAir]: '到付',
}

/** The delivery type as text. Only the platform's own auctions distinguish all types. */
export function deliveryText(order: Pick<OrderInfo, 'diliveryType' | 'sellType' | 'sellerId'>): string {
  const { diliveryType, sellType } = order
  if (diliveryType === DeliveryType.mail || diliveryType === DeliveryType.pickup) return officialDelivery[diliveryType]
  if (sellType === SellType.auction && isOfficial(order)) return officialDelivery[diliveryType] ?? '中转'
  return isAuction(order) && diliveryType === DeliveryType.collectLand ? '顺丰到付' : '中转'
}

const parcelStates: Record<number, string> = { 0: '运输中', 1: '已揽收', 3: '已签收', 4: '已退签', 5: '派件', 14: '拒签', 20: '待揽收' }

export const parcelText = (state: number | undefined) => (state === undefined ? '' : (parcelStates[state] ?? ''))

/** The state of a parcel in the transfer warehouse: 1 arrived, from 2 on sent to the receiver. */
export const warehouseLegText = (state: number | undefined) => (!state ? '' : state === 1 ? '中转仓已签收' : '中转仓已发货')

export const carriers = ['顺丰速运', '京东物流', '圆通速递', '申通快递', '中通快递', '韵达快递', '极兔快递']

const kindPictures: Partial<Record<SellType, string>> = {
  [SellType.exchange]: 'orderChg',
  [SellType.groupTrade]: 'orderGroupTrade',
  [SellType.auction]: 'order-auction',
  [SellType.offer]: 'orderQuote',
}

export const kindPicture = ({ sellType }: Pick<OrderInfo, 'sellType'>) => `/static/image/${kindPictures[sellType] ?? 'orderTrade'}.png`
