import { DeliveryType, OrderStatus, refunding, SellType, type OrderInfo, type OrderJsonData } from '@/serve/order'
import { cancelRequest, hasRated, orderState, type OrderState } from './orderState'
import type { OrderListSide } from './orderWords'
import { isAuction, isExchange, isOffer, isOfficial, needsAddress, ownAddress, readOrderData, sideOf } from './readOrder'

/** Labels of everything a user can do with an order. */
const stepLabels = {
  pay: '去付款',
  remindPay: '提醒对方付款',
  ship: '去发货',
  remindShip: '提醒对方发货',
  /** Hands the cards over in person, by entering the other side's pickup code. */
  handOver: '去自提',
  showCode: '获取自提码',
  enterCode: '录入对方自提码',
  receive: '确认收货',
  remindReceive: '提醒对方收货',
  withdrawCancel: '取消申请',
  agreeCancel: '同意退款',
  contact: '联系对方',
  service: '联系客服',
  more: '更多',
  cancel: '取消订单',
  changeAddress: '修改地址',
  remove: '删除记录',
  addressAsked: '已申请修改地址',
  cancelled: '订单已取消',
} as const

export type OrderStep = keyof typeof stepLabels | 'rate'

/** Disabled buttons that only explain the state. */
export const isInfoOnly = (step: OrderStep) => step === 'addressAsked' || step === 'cancelled'

const isPickup = ({ diliveryType }: OrderInfo) => diliveryType === DeliveryType.pickup

/** The step that moves the order to its next state. */
const nextSteps: Partial<Record<OrderState, OrderStep>> = {
  'pay.mine': 'pay',
  'pay.both': 'pay',
  'pay.theirs': 'remindPay',
  'ship.mine': 'ship',
  'ship.both': 'ship',
  'ship.theirs': 'remindShip',
  'receive.mine': 'receive',
  'receive.both': 'receive',
  'receive.theirs': 'remindReceive',
}

/** Single auctions are not rated. */
const canRate = (order: OrderInfo, data: OrderJsonData, me: number) =>
  order.status === OrderStatus.done && order.sellType !== SellType.auction && !hasRated(data, sideOf(order, me) ?? 'seller')

// Rows of lists

interface RowOptions {
  /** True in the list of auction orders. Auctions by merchants then have a chat with the seller instead of customer service. */
  ofAuctions?: boolean
  withoutMenu?: boolean
}

/** Only the list of auction orders treats auctions that are paid together like single ones. */
const isAuctionRow = (order: OrderInfo, ofAuctions = false) => (ofAuctions ? isAuction(order) : order.sellType === SellType.auction)

function rowNextStep(order: OrderInfo, data: OrderJsonData, me: number, { ofAuctions }: RowOptions): OrderStep | undefined {
  // Only buyer and seller can act. For an exchange the backend says whose turn it is.
  if (!isExchange(order) && !sideOf(order, me)) return undefined
  if (order.status === OrderStatus.done) return canRate(order, data, me) ? 'rate' : undefined
  const step = nextSteps[orderState(order, me)]
  if (step === 'ship' && isPickup(order)) return isOffer(order) ? undefined : 'handOver'
  return step === 'remindShip' && (isAuctionRow(order, ofAuctions) || order.refundStats === refunding) ? undefined : step
}

/** The buttons of a row: contact first, then the next step. */
export function rowSteps(order: OrderInfo, me: number, host: RowOptions = {}): OrderStep[] {
  const isPlatforms = order.sellType === SellType.auction && (!host.ofAuctions || isOfficial(order))
  const next = rowNextStep(order, readOrderData(order), me, host)
  const isOver = order.status === OrderStatus.done || order.status === OrderStatus.cancelled
  return [isOffer(order) || isPlatforms ? 'service' : 'contact', ...(next ? [next] : []), ...(isOver ? (['remove'] as const) : [])]
}

/** Whether a row shows "更多", for cancelling and changing the address. */
export function hasRowMenu(order: OrderInfo, { ofAuctions, withoutMenu }: RowOptions = {}): boolean {
  const { status, refundStats, jsonData } = order
  if (
    withoutMenu ||
    isOffer(order) ||
    isAuctionRow(order, ofAuctions) ||
    status < 0 ||
    status > OrderStatus.paid ||
    refundStats === refunding
  )
    return false
  if (!ofAuctions && isPickup(order) && readOrderData(order).groupTradeId) return false
  // One side has already shipped.
  return !(isExchange(order) && status === OrderStatus.paid && jsonData?.includes('SendLogistic'))
}

/** The entries of a row's "更多". */
export function rowMenuSteps(order: OrderInfo, list: OrderListSide): OrderStep[] {
  if (list !== 2 || order.status !== OrderStatus.paid || isPickup(order)) return ['cancel']
  return ['cancel', readOrderData(order).changeAddressStatus ? 'addressAsked' : 'changeAddress']
}

// Detail pages

/** The entries of the detail page's "更多", in display order. */
export function moreSteps(order: OrderInfo, me: number): OrderStep[] {
  const { status, sellType, operatorUserId } = order
  if (!isExchange(order) && sellType !== SellType.sale) return []
  const data = readOrderData(order)
  const isPaid = status === OrderStatus.paid
  const isUntouched = isPaid && !operatorUserId
  const canChangeAddress = isUntouched && !isPickup(order) && !data.changeAddressStatus
  const isAsked = cancelRequest(order, data) !== undefined
  const steps: OrderStep[] = []
  if (isExchange(order)) {
    if (isPaid && isPickup(order)) steps.push('showCode', ...(order.isMyStatus && !isAsked ? [] : (['enterCode'] as const)))
    if ((status === OrderStatus.unpaid || isUntouched) && !isAsked) steps.push('cancel')
    if (canChangeAddress) steps.push('changeAddress')
  } else if (!(data.groupTradeId && isPickup(order))) {
    if ((status === OrderStatus.unpaid || isPaid) && !isAsked) steps.push('cancel')
    if (canChangeAddress && sideOf(order, me) === 'buyer') steps.push('changeAddress')
  }
  return steps
}

/**
 * The step that adds a missing address to an exchange; undefined when none is missing. Paying normally asks for the address, but an
 * exchange without payment skips that page. After shipping only customer service can change the address.
 */
export function addressStep(order: OrderInfo, me: number): OrderStep | undefined {
  const { status, diliveryType } = order
  const isWanted = status === OrderStatus.paid || (status === OrderStatus.shipped && diliveryType === DeliveryType.warehouse)
  if (!isExchange(order) || !isWanted || !needsAddress(diliveryType) || ownAddress(order, me)) return undefined
  if (moreSteps(order, me).includes('changeAddress')) return 'changeAddress'
  return readOrderData(order).changeAddressStatus ? 'contact' : 'service'
}

function detailNextStep(order: OrderInfo, data: OrderJsonData, me: number): OrderStep | undefined {
  const request = cancelRequest(order, data)
  if (request) return request === 'asked' ? 'withdrawCancel' : 'agreeCancel'
  const state = orderState(order, me)
  // In an exchange both sides receive cards, otherwise only the buyer.
  if (state === 'confirm') return isExchange(order) || sideOf(order, me) === 'buyer' ? 'receive' : undefined
  const step = nextSteps[state]
  return step === 'ship' && isPickup(order) ? undefined : step
}

/** The buttons at the foot of a detail page, from left to right. */
export function detailSteps(order: OrderInfo, me: number): OrderStep[] {
  if (order.sellType === SellType.auction) {
    const step = detailNextStep(order, {}, me)
    return step === 'pay' || step === 'ship' || step === 'receive' ? [step] : []
  }
  const data = readOrderData(order)
  const steps: OrderStep[] = []
  if (moreSteps(order, me).length > 0) steps.push('more')
  if (!isExchange(order) && order.status === OrderStatus.paid && isPickup(order))
    steps.push(sideOf(order, me) === 'buyer' ? 'showCode' : 'enterCode')
  if (order.status === OrderStatus.cancelled || data.refundStatus === refunding) steps.push('contact')
  const next = detailNextStep(order, data, me)
  if (next) steps.push(next)
  if (canRate(order, data, me)) steps.push('rate')
  if (order.status === OrderStatus.cancelled) steps.push('cancelled')
  return steps
}

/** Rating has a different label in rows and on the detail page. */
export const labelOf = (step: OrderStep, place: 'row' | 'detail') =>
  step === 'rate' ? (place === 'row' ? '去评价' : '待评价') : stepLabels[step]
