/*
 * Moves an order through payment, shipping, receipt, cancellation and rating by changing the order
 * object in place, and posts notices about it. In an exchange, payment, shipping and receipt each
 * need a call from both sides, and operatorUserId holds the side that is done while the other is
 * awaited. Other orders advance on the first call. Completing an order runs its settle hook, while
 * closing one refunds whoever has paid and runs its release hook.
 */
import { DeliveryType, OrderStatus, refunding, SellType, type OrderCoupon } from '@/serve/order'
import { RatingStep, RefundStep } from '@/utils/cardData'
import { defaultAddressOf } from '../addresses'
import { fail, later, nextId, now, timeText } from '../answer'
import { changeBalance } from '../money'
import { storeCard } from '../storedCards'
import { isExchange, otherOf, type Order } from '.'
import type { Bill } from './fees'
import { postNotice } from './notices'
import { spendVouchers } from './vouchers'

// The steps of an order. Each checks that it is the user's turn, for requests of the app and for sandbox actions alike.

function expect(isRight: boolean, message = '订单状态已变化，请刷新后重试') {
  // The steps rely on fail not returning: the code after a check assumes that the condition holds.
  if (!isRight) fail(500, message)
}

/**
 * Whoever isn't the buyer is treated as the seller, so callers must pass one of the two parties.
 */
const isBuyer = (order: Order, userId: number) => order.buyerId === userId

/**
 * Records that the user has done their part of a stage. An exchange needs both sides. Returns true when the stage is
 * complete and the order has the status `next`.
 */
function finishPart(order: Order, userId: number, next: OrderStatus): boolean {
  // Zero means that neither side has acted. If user 7 pays first, 7 is stored and the status
  // stays; when user 9 pays, the field returns to 0 and the status changes.
  if (isExchange(order) && order.operatorUserId === 0) {
    order.operatorUserId = userId
    return false
  }
  expect(order.operatorUserId !== userId, '请等待对方操作')
  // Without this reset, the first side to act in the next stage would complete it alone or be told
  // to wait.
  order.operatorUserId = 0
  order.status = next
  return true
}

/** Records a payment. */
export function payOrder(order: Order, userId: number, bill: Bill, address = defaultAddressOf(userId)) {
  expect(order.status === OrderStatus.unpaid)
  expect(isExchange(order) || isBuyer(order, userId), '请等待买家付款')
  const { data } = order
  const paidAt = timeText(now())
  // Left undefined when there are no coupons; paidBy reads that as an empty list.
  const coupons = bill.coupons.length ? JSON.stringify(bill.coupons) : undefined
  const addressJson = address && bill.delivery !== DeliveryType.storage ? JSON.stringify(address) : undefined
  order.diliveryType = bill.delivery
  // Each side has its own fields, so the second payment of an exchange leaves the first one's
  // details intact.
  if (isBuyer(order, userId))
    Object.assign(data, { buyerPayTime: paidAt, buyerShipFee: bill.shipFee, buyerCoupons: coupons, buyerAddressJson: addressJson })
  else Object.assign(data, { sellerPayTime: paidAt, sellerShipFee: bill.shipFee, sellerCoupons: coupons, sellerAddressJson: addressJson })
  spendVouchers(userId, bill.coupons, order.orderId)
  const isPaid = finishPart(order, userId, OrderStatus.paid)
  if (isPaid && bill.delivery === DeliveryType.pickup) {
    // Derived from the order id, so an order always gets the same code, and the offset keeps it at
    // six digits. Order 12 gives 95,028 + 100,000 = 195028 for the buyer and 172084 for the
    // seller.
    data.buyerPickupCode = String(100_000 + ((order.orderId * 7919) % 900_000))
    if (isExchange(order)) data.sellerPickupCode = String(100_000 + ((order.orderId * 6007) % 900_000))
  }
  // The card stays in the transfer warehouse: the order is completed without shipping.
  const isStored = isPaid && bill.delivery === DeliveryType.storage
  // Skips the shipped stage: the status goes from paid to done at once, and settle runs with it.
  if (isStored) {
    completeOrder(order)
    for (const card of order.sellerCabinetBrief ?? []) storeCard(order.buyerId, card, order.orderNo)
  }
  // Storage is tested first, because a stored order also counts as paid.
  const next = isStored ? '卡片已转入中转仓' : !isPaid ? '等待对方付款' : isExchange(order) ? '等待双方发货' : '等待对方发货'
  postNotice(order, { by: userId, operatorUserId: order.operatorUserId, about: 'payment', text: `我已付款，${next}` })
}

/** Adds a parcel with its first tracking entry. */
function track(order: Order, userId: number, logisticsCompany: string, trackingNumber: string) {
  const toBuyer = !isBuyer(order, userId)
  const entry = { ftime: timeText(now()), context: `【${logisticsCompany}】已收取快件` }
  order.parcels.push({
    logisticsId: nextId(),
    type: toBuyer ? 1 : 2,
    userId,
    logisticsCompany,
    trackingNumber,
    thirdState: 1,
    jsonData: JSON.stringify([entry]),
  })
}

export function shipOrder(order: Order, userId: number, { logisticsCompany = '顺丰速运', trackingNumber = `SF${now()}` } = {}) {
  expect(order.status === OrderStatus.paid)
  expect(order.data.refundStatus !== refunding, order.cancelledBy === userId ? '您正在申请取消订单，请先取消申请' : '对方正在申请取消订单')
  expect(isExchange(order) || !isBuyer(order, userId), '请等待卖家发货')
  // Marks the sender's side as buyerSendLogistic or sellerSendLogistic.
  if (isExchange(order)) Object.assign(order.data, { [`${isBuyer(order, userId) ? 'buyer' : 'seller'}SendLogistic`]: 1 })
  // Runs before the parcel is added, so a side that ships twice is stopped without leaving a
  // second parcel.
  const isShipped = finishPart(order, userId, OrderStatus.shipped)
  track(order, userId, logisticsCompany, trackingNumber)
  if (!isExchange(order)) postNotice(order, { by: userId, about: 'shipping', text: '我已发货，等待对方收货' })
  else if (isShipped) postNotice(order, { by: userId, operatorUserId: 0, about: 'receipt', text: '我已发货，等待双方收货' })
  else postNotice(order, { by: userId, about: 'shipping', text: '我已发货，等待对方发货' })
}

/** Moves a parcel to its next tracking state, by way of the transfer warehouse if the order needs it. */
export function moveParcel(order: Order, userId: number) {
  // Takes the user's latest parcel.
  const parcel = order.parcels.findLast((one) => one.userId === userId) ?? fail(500, '还没有发货')
  const leg = isBuyer(order, userId) ? 'warehouseBuyerStatus' : 'warehouseSellerStatus'
  const passed = order.data[leg] ?? 0
  // The warehouse leg has two moves: 0 becomes 1 on arrival and 1 becomes 2 on departure. Only
  // then does the courier state advance.
  const isAtWarehouse = order.diliveryType === DeliveryType.warehouse && passed < 2
  // A new parcel starts at 1 and goes to 0, 5 and 3, where it stays.
  if (isAtWarehouse) order.data[leg] = passed + 1
  else parcel.thirdState = parcel.thirdState === 1 ? 0 : parcel.thirdState === 0 ? 5 : 3
  // Uses the count from before the increment, so 0 selects the arrival text, but the courier state
  // from after its change.
  const context = isAtWarehouse
    ? ['中转仓已签收', '中转仓已发货'][passed]
    : { 0: '快件运输中', 5: '快件正在派送', 3: '快件已签收' }[parcel.thirdState ?? 0]
  // The newest entry goes first.
  parcel.jsonData = JSON.stringify([{ ftime: timeText(now()), context }, ...(JSON.parse(parcel.jsonData ?? '[]') as object[])])
}

function completeOrder(order: Order) {
  order.status = OrderStatus.done
  // Pays out through the hook, then clears it so that it can't run twice.
  order.settle?.()
  order.settle = undefined
}

export function receiveOrder(order: Order, userId: number) {
  expect(order.status === OrderStatus.shipped || order.status === OrderStatus.doneUnsettled)
  expect(isExchange(order) || isBuyer(order, userId), '请等待买家收货')
  if (finishPart(order, userId, OrderStatus.done)) completeOrder(order)
  postNotice(order, { by: userId, operatorUserId: order.operatorUserId, about: 'receipt', text: '我已确认收货' })
}

/** Confirms a handover in person. Each side enters the other's code. */
export function handOver(order: Order, userId: number, code: string) {
  expect(order.status === OrderStatus.paid && order.diliveryType === DeliveryType.pickup)
  // In a sale only the buyer has a code, so the buyer's own entry is compared with undefined and
  // fails; the seller confirms.
  expect(code === (isBuyer(order, userId) ? order.data.sellerPickupCode : order.data.buyerPickupCode), '自提码不正确')
  if (finishPart(order, userId, OrderStatus.done)) completeOrder(order)
  postNotice(order, { by: userId, operatorUserId: order.operatorUserId, about: 'receipt', text: '卡片已当面交接' })
}

/**
 * The amount a side paid: price, margin and shipping less coupons, never below zero. 12,000 + 5000
 * + 0 with a coupon of 3000 gives 14,000 fen.
 */
const paidBy = (order: Order, userId: number) => {
  const own = isBuyer(order, userId)
  const coupons = JSON.parse((own ? order.data.buyerCoupons : order.data.sellerCoupons) ?? '[]') as OrderCoupon[]
  const taken = coupons.reduce((sum, { deductAmount = 0 }) => sum + deductAmount, 0)
  const [pay, margin, ship] = own
    ? [order.buyerPay, order.buyerMargin, order.data.buyerShipFee]
    : [order.sellerPay, order.sellerMargin, order.data.sellerShipFee]
  return Math.max(0, pay + (margin ?? 0) + (ship ?? 0) - taken)
}

/** Users who have paid. In an unpaid exchange, one side may have paid already. */
function payersOf({ status, operatorUserId, sellType, buyerId, sellerId }: Order): number[] {
  if (status === OrderStatus.unpaid) return operatorUserId ? [operatorUserId] : []
  return isExchange({ sellType }) ? [buyerId, sellerId] : [buyerId]
}

function closeOrder(order: Order) {
  // The payers must be determined before the status changes. Once cancelled, an unpaid order would
  // look like a paid one to payersOf and be refunded.
  for (const payer of payersOf(order)) {
    if (paidBy(order, payer)) changeBalance(payer, 'wallet', paidBy(order, payer), { type: 5, desc: '订单退款', orderNo: order.orderNo })
  }
  order.status = OrderStatus.cancelled
  order.release?.()
}

/** Cancels an unpaid order, or asks the other side to agree if it is paid. */
export function cancelOrder(order: Order, userId: number) {
  if (order.status === OrderStatus.unpaid) {
    closeOrder(order)
    return postNotice(order, { by: userId, about: 'cancelled', text: '用户取消订单' })
  }
  // A nonzero operatorUserId here means that one side of an exchange has already shipped, which
  // rules out cancelling.
  expect(order.status === OrderStatus.paid && order.data.refundStatus !== refunding && order.operatorUserId === 0)
  order.data.refundStatus = refunding
  order.cancelledBy = userId
  postNotice(order, { by: userId, about: 'refund', text: '我申请取消订单，等待对方同意', subOrderStatus: RefundStep.asked })
}

export function answerCancel(order: Order, userId: number, replyType: number) {
  expect(order.data.refundStatus === refunding && order.status === OrderStatus.paid)
  // The one who asked can only withdraw, and the other side can only agree or refuse.
  expect((replyType === RefundStep.withdrawn) === (order.cancelledBy === userId), '请等待对方处理')
  // Cleared for every answer, so that after a refusal or withdrawal the order can ship again.
  order.data.refundStatus = undefined
  if (replyType === RefundStep.agreed) closeOrder(order)
  postNotice(order, {
    by: userId,
    operatorUserId: 0,
    applierId: order.cancelledBy,
    about: 'refund',
    text: { [RefundStep.withdrawn]: '我取消了申请', [RefundStep.agreed]: '我同意退款' }[replyType] ?? '我不同意退款',
    subOrderStatus: replyType,
  })
  // Cleared last, because the notice above still names the applicant.
  order.cancelledBy = undefined
}

export function rateOrder(order: Order, userId: number, vote: object) {
  expect(order.status === OrderStatus.done && order.sellType !== SellType.auction)
  const name = isBuyer(order, userId) ? 'buyerVote' : 'sellerVote'
  expect(!order.data[name], '您已评价过')
  order.data[name] = vote
  // Read after the new vote is stored, so the second rating sees both.
  const isBoth = Boolean(order.data.buyerVote && order.data.sellerVote)
  postNotice(order, {
    by: userId,
    about: 'rating',
    text: '我已评价',
    subOrderStatus: isBoth ? RatingStep.both : isBuyer(order, userId) ? RatingStep.buyer : RatingStep.seller,
  })
}

/** Ships an order of the platform's own seller after 20 seconds. */
export function shipSoon(order: Order) {
  // The status is checked again when the timer fires, since the order may have been cancelled
  // meanwhile.
  later(20_000, () => order.status === OrderStatus.paid && shipOrder(order, otherOf(order, order.buyerId)))
}
