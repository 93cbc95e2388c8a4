/*
 * Carries orders from preview through payment, shipping and receipt to rating, mostly by finding
 * the order for the signed-in user and handing it to a step function. Auction wins are settled
 * before orders are listed or looked up for a request, so that the answer reflects them. Payment
 * has two phases: bills and addresses are fixed first, then a callback marks the orders as paid,
 * at once from the wallet or later through the cashier. The actions at the end let other users
 * take the same steps without the payment phase.
 */
import {
  CouponType,
  DeliveryType,
  officialSeller,
  orderApi,
  OrderStatus,
  SellType,
  type AddressChangeStep,
  type OrderInfo,
  type OrderListQuery,
  type PayLaunchInfo,
} from '@/serve/order'
import { AddressStep, RefundStep } from '@/utils/cardData'
import { requireUser } from '../accounts'
import { findAddress, isComplete, proposedAddresses } from '../addresses'
import { act, answer, cutPage, fail, now, succeed, type ApiRequest } from '../answer'
import { hasWords } from '../cards'
import { openBill } from '../cashier'
import { changeBalance } from '../money'
import { describeOrder, findOrder, isExchange, ordersOf, otherOf, type Order } from '../orders'
import { confirmOffer, previewOffer, previewPlan } from '../orders/deals'
import { billFor, describeBill, takenFromWallet, type Bill } from '../orders/fees'
import { postNotice } from '../orders/notices'
import { answerCancel, cancelOrder, handOver, moveParcel, payOrder, rateOrder, receiveOrder, shipOrder, shipSoon } from '../orders/steps'
import { isUsable, vouchersOf } from '../orders/vouchers'
import { isAuction, settleWins } from '../orders/wins'
import { checkPlan, submitPlan } from '../plans'
import { warehouses } from '../warehouses'
import '../orders/seed'

// Orders of buyers and sellers, from purchase to receipt.

function findOrders(userId: number, { type, status, refundStats, wareconfigIds, tid }: Partial<OrderListQuery>, keyword = '') {
  // A criterion that is missing or empty lets every order pass. Type 1 asks for orders the user
  // sells and any other type for those they buy, but an exchange matches both, since each side
  // gives and receives cards.
  const isWanted = (order: Order) =>
    order.sellerId !== 0 &&
    (!tid || order.tid === Number(tid)) &&
    (!type || (type === 1 ? order.sellerId : order.buyerId) === userId || isExchange(order)) &&
    (!status?.length || status.includes(order.status)) &&
    (!refundStats?.length || refundStats.includes(describeOrder(order, userId).refundStats ?? 0)) &&
    // Choosing all warehouses means no filter: orders without a warehouse are included too.
    (!wareconfigIds?.length || wareconfigIds.length >= warehouses.length || wareconfigIds.includes(order.warehouse?.warehouseId ?? 0)) &&
    (!keyword || [...(order.sellerCabinetBrief ?? []), ...(order.buyerCabinetBrief ?? [])].some(({ title }) => hasWords(title, keyword)))
  // Must run before `ordersOf`, or the list would miss the effect of wins that are due by now.
  settleWins(now())
  return ordersOf(userId).filter(isWanted)
}

/**
 * Only the orders on the requested page are described.
 */
const listFor = (userId: number, found: Order[], page: Pick<OrderListQuery, 'pageNumber' | 'pageSize' | 'type'>) => ({
  orders: cutPage(found, page).map((order): OrderInfo => describeOrder(order, userId, page.type === 1)),
})

answer(orderApi.getOrderList, (request) => {
  const { userId } = requireUser(request)
  return listFor(userId, findOrders(userId, request.data), request.data)
})
answer(orderApi.getAuctionOrderList, (request) => {
  const { userId } = requireUser(request)
  const { keyword, sellerKeyword = '', orderNos } = request.data
  // Despite its name, `sellerKeyword` is compared with the name of the warehouse.
  const found = findOrders(userId, request.data, keyword).filter(
    (order) =>
      isAuction(order) &&
      (!orderNos?.length || orderNos.includes(order.orderNo)) &&
      (order.warehouse?.warehouseName ?? '').includes(sellerKeyword),
  )
  return listFor(userId, found, request.data)
})
answer(orderApi.searchOrder, (request) => {
  const { userId } = requireUser(request)
  const { status, refundStatus, keyword, keyWord, ...query } = request.data
  // `findOrders` expects lists, so a single status is wrapped. An undefined one must stay
  // undefined: `[undefined]` would count as a filter and match no order. Comparing with undefined
  // also keeps a status of 0 as a real filter.
  const filter = {
    ...query,
    status: status === undefined ? undefined : [status],
    refundStats: refundStatus === undefined ? undefined : [refundStatus],
  }
  return listFor(userId, findOrders(userId, filter, keyword ?? keyWord), request.data)
})
answer(orderApi.getOrderWarehouseList, () => warehouses.map(({ warehouseId, warehouseName }) => ({ warehouseId, warehouseName })))

/**
 * Finds the order named in the path or, failing that, in the body. Most single-order requests pass
 * through here, which gives them the sign-in check and up-to-date wins.
 */
function findRequestedOrder(request: ApiRequest<{ orderNo?: string } | undefined>) {
  const { userId } = requireUser(request)
  settleWins(request.now)
  return findOrder(request.params.orderNo ?? request.data?.orderNo, userId)
}

answer(orderApi.getOrderDetail, (request) => describeOrder(findRequestedOrder(request), request.userId))
answer(orderApi.delOrder, (request) => {
  const { userId } = requireUser(request)
  // Hides the order from this user only; the other side keeps it.
  findOrder(request.params.orderNo, userId).hiddenFrom.push(userId)
})

// Preview and confirmation

answer(orderApi.preSubmitOrder, (request) => {
  const { userId } = requireUser(request)
  // The plan is checked before its preview is built.
  checkPlan(request.data.negociationId)
  return previewPlan(request.data.negociationId, userId)
})
answer(orderApi.submitOrder, (request) => submitPlan(requireUser(request).userId, request.data.negociationId))
answer(orderApi.prePayQuoteItem, (request) => previewOffer(request.data.offerId, requireUser(request).userId))
answer(orderApi.payQuoteItem, (request) => confirmOffer(request.data.auctionOfferID, requireUser(request).userId))

// Payment

const deliveryTypes: Record<number, DeliveryType | undefined> = Object.fromEntries(Object.values(DeliveryType).map((code) => [code, code]))

answer(orderApi.getOrderFeeDetail, (request) => {
  const order = findRequestedOrder(request)
  const { diliveryType, couponIds } = request.data
  return describeBill(order, request.userId, billFor(order, request.userId, { delivery: diliveryType, couponIds }))
})

answer(orderApi.getCouponList, (request) => {
  const { userId } = requireUser(request)
  // Type 0 asks for usable vouchers, any other type for the unusable ones.
  const { type, payAmount } = request.data
  // With a `min_order_amt` of 5000, a voucher is left out at a `payAmount` of 4000 and offered
  // from 5000 on. Without a rule the minimum is 0, and without a `payAmount` no voucher is left
  // out.
  const isOffered = ({ rule }: { rule?: string }) =>
    payAmount === undefined || Number((JSON.parse(rule ?? '{}') as { min_order_amt?: number }).min_order_amt ?? 0) <= payAmount
  return cutPage(
    vouchersOf(userId).filter((voucher) => isUsable(voucher) === (type === 0) && isOffered(voucher)),
    request.data,
  )
})

/**
 * Deliveries that need an address. For any other code `addressFor` returns undefined instead of
 * failing.
 */
const deliveriesWithAddress = [
  DeliveryType.mail,
  DeliveryType.warehouse,
  DeliveryType.prepaidLand,
  DeliveryType.collectLand,
  DeliveryType.prepaidAir,
  DeliveryType.collectAir,
] as const

/**
 * Returns the address to store with the order. Callers run it before any money moves, so an
 * incomplete address stops the payment rather than leaving a paid order without a destination.
 */
function addressFor(userId: number, delivery: DeliveryType, addressId?: number) {
  if (!deliveriesWithAddress.some((code) => code === delivery)) return undefined
  const address = findAddress(userId, addressId)
  return isComplete(address) ? address : fail(500, '请完善收货地址的省市区')
}

/**
 * What `startPayment` needs to charge for one order or for a batch.
 */
interface Payment {
  /** Fen. */
  amount: number
  /** Part that is always paid from the wallet, whichever channel is chosen. In fen. */
  fromWallet: number
  /**
   * For a batch, the first order's number and the count, such as "A1-3" for three orders.
   */
  orderNo: string
  /**
   * Looked at again when the payment settles, because their status may have changed by then.
   */
  paidOrders: Order[]
  /**
   * Records the payment on the orders. Runs after the wallet has been charged.
   */
  done: () => void
}

/**
 * Settles at once if the wallet is the chosen channel or covers the whole amount, and then returns
 * an empty object. Otherwise it opens a bill and returns its `payUrl`; the wallet's part is not
 * taken until the bill calls back.
 */
function startPayment(
  request: ApiRequest<{ payChannel?: string; redirectUrl?: string }>,
  { amount, fromWallet, orderNo, paidOrders, done }: Payment,
): PayLaunchInfo {
  const { payChannel, redirectUrl } = request.data
  // `taken` is the wallet's part of the amount, in fen.
  const settle = (taken: number) => {
    // Orders that were cancelled during the payment stay cancelled.
    if (paidOrders.every(({ status }) => status === OrderStatus.cancelled)) return
    // A payment without a wallet part leaves no entry in the wallet.
    if (taken > 0) changeBalance(request.userId, 'wallet', -taken, { type: 3, desc: '支付订单', orderNo })
    done()
  }
  // For an amount of 1000 with 300 from the wallet, another channel opens a bill and takes 300
  // when it is paid, while the channel 'wallet' takes all 1000 now. If the amount is only 300, no
  // bill is opened for either.
  if (amount > fromWallet && payChannel !== 'wallet')
    return {
      payUrl: `${openBill(request.origin, orderNo, () => settle(fromWallet), redirectUrl)}&subject=${encodeURIComponent('球星卡 100%')}`,
    }
  settle(amount)
  return {}
}

/**
 * Checks each order again, since in a batch some orders may have been cancelled while others were
 * not.
 */
function settlePayment(order: Order, userId: number, bill: Bill, address: ReturnType<typeof addressFor>) {
  if (order.status === OrderStatus.cancelled) return
  payOrder(order, userId, bill, address)
  // No user ships for the official seller, so shipping is started here.
  if (order.sellerId === officialSeller) shipSoon(order)
}

answer(orderApi.orderPay, (request) => {
  const { userId } = requireUser(request)
  const { diliveryType, addressId, couponIds } = request.data
  const order = findRequestedOrder(request)
  // In an exchange, the user may have paid their part on another device.
  if (order.status !== OrderStatus.unpaid || order.operatorUserId === userId) fail(801, '订单已支付或已关闭')
  // An unknown delivery code is not in the table, so the order's own delivery type is used
  // instead.
  const delivery = deliveryTypes[diliveryType ?? order.diliveryType] ?? order.diliveryType
  // The bill and the address are fixed now and kept for `done`, so a later callback records
  // exactly what the user agreed to pay.
  const bill = billFor(order, userId, { delivery, couponIds })
  const address = addressFor(userId, delivery, addressId)
  const { amount } = bill
  return startPayment(request, {
    ...{ amount, fromWallet: takenFromWallet(userId, amount, order), orderNo: order.orderNo, paidOrders: [order] },
    done: () => settlePayment(order, userId, bill, address),
  })
})

answer(orderApi.batchPayOrder, (request) => {
  const { userId } = requireUser(request)
  const { isOnlyCalc, orderNos, diliveryType, addressId, couponUseInfo = {} } = request.data
  const chosen = orderNos.map((orderNo) => findOrder(orderNo, userId))
  if (chosen.some(({ status }) => status !== OrderStatus.unpaid)) fail(500, '部分订单已支付，请刷新后重试')
  // Every bill gets the total of the whole batch, not just the price of its own order.
  const total = chosen.reduce((sum, { buyerPay }) => sum + buyerPay, 0)
  const bills = chosen.map((order) => ({
    order,
    bill: billFor(order, userId, { delivery: diliveryType, couponIds: couponUseInfo[order.orderNo], total }),
  }))
  // Cards from the same warehouse are sent in one parcel, with one shipping fee.
  const parcels = new Map(bills.map(({ order, bill }) => [order.warehouse?.warehouseName ?? '', { order, bill }]))
  // The map keeps one entry per warehouse name, the last order with that name, and only these
  // entries contribute a shipping fee.
  const shipFeeDetail = [...parcels.values()].flatMap(({ order, bill }) => describeBill(order, userId, bill).shipFeeDetail ?? [])
  const shipFee = shipFeeDetail.reduce((sum, { shipFeeFen }) => sum + shipFeeFen, 0)
  // Each bill's amount includes its own fee, which is taken out before the parcel fees are added.
  // Two orders of 1200 from one warehouse, each with a fee of 200, cost 200 + 1000 + 1000 = 2200.
  const amount = bills.reduce((sum, { bill }) => sum + bill.amount - bill.shipFee, shipFee)
  const fromWallet = takenFromWallet(userId, amount)
  // Returns before the address is checked, so prices can be shown while the address is still
  // incomplete.
  if (isOnlyCalc) {
    const coupons = bills.flatMap(({ bill }) => bill.coupons)
    return {
      buyerPay: total,
      shipFee,
      shipFeeDetail,
      balancePay: fromWallet,
      payAmount: amount - fromWallet,
      coupon: coupons.filter(({ couponType }) => couponType === CouponType.redPacket),
      couponUseInfo: Object.fromEntries(
        bills.filter(({ bill }) => bill.coupons.length).map(({ order, bill }) => [order.orderNo, bill.coupons]),
      ),
    }
  }
  const address = addressFor(userId, diliveryType, addressId)
  // Tells whether this order's bill is the one that stands for its parcel.
  const includesShipFee = ({ orderNo }: Order) => [...parcels.values()].some(({ order }) => order.orderNo === orderNo)
  return startPayment(request, {
    ...{ amount, fromWallet, orderNo: `${chosen[0]?.orderNo}-${chosen.length}`, paidOrders: chosen },
    done() {
      // Only that order keeps its shipping fee; the others are recorded with 0, so that the
      // recorded fees add up to what was charged.
      for (const { order, bill } of bills) settlePayment(order, userId, includesShipFee(order) ? bill : { ...bill, shipFee: 0 }, address)
    },
  })
})

// Shipping, receipt, cancellation, rating

answer(orderApi.logistic, (request) => {
  if (!request.data.trackingNumber.trim()) fail(500, '请填写快递单号')
  shipOrder(findRequestedOrder(request), request.userId, request.data)
})
answer(orderApi.getLogistic, (request) => ({ list: findOrder(request.params.orderNo, requireUser(request).userId).parcels }))
answer(orderApi.getReceiveAddress, (request) => {
  // The result isn't used: the call requires a signed-in user and looks up the order before the
  // fixed address is given out.
  findRequestedOrder(request)
  return {
    addressId: 0,
    userName: '杭州中转仓',
    userPhone: '13800009000',
    provinceName: '浙江省',
    cityName: '杭州市',
    regionName: '余杭区',
    detailAddress: '仓前街道云卡路 6 号 2 号库',
    defaultFlag: 0,
  }
})
answer(orderApi.confirmReceipt, (request) => receiveOrder(findRequestedOrder(request), request.userId))
answer(orderApi.batchConfirmReceipt, (request) => {
  const { userId } = requireUser(request)
  // The filters return a new list, so receiving an order can't disturb the loop, even though it
  // changes the orders being filtered.
  for (const order of findOrders(userId, { type: 2, status: [OrderStatus.shipped] }).filter(isAuction)) receiveOrder(order, userId)
})
answer(orderApi.pickup, (request) => handOver(findRequestedOrder(request), request.userId, request.data.code.trim()))
answer(orderApi.cancelOrder, (request) => cancelOrder(findRequestedOrder(request), request.userId))
answer(orderApi.cancelReply, (request) => answerCancel(findRequestedOrder(request), request.userId, request.data.replyType))

/** Marks a notice as a reminder. Any value works except 1, which means a refund request. */
const reminderStatus = 9
/**
 * Maps the request's `notifyType` to the subject of the reminder.
 */
const reminders = { 3: 'payment', 1: 'shipping', 2: 'receipt' } as const
answer(orderApi.postRemindPossCard, (request) => {
  const { notifyType, pushImJsonData } = request.data
  const order = findRequestedOrder(request)
  postNotice(order, {
    by: request.userId,
    operatorUserId: order.operatorUserId,
    about: reminders[notifyType],
    text: pushImJsonData,
    subOrderStatus: reminderStatus,
  })
})

// Ids are positions counted from 1, so reordering the texts would change what an id means.
answer(orderApi.getImpressionList, () => ({
  impressionList: ['发货快', '包装仔细', '描述相符', '沟通顺畅', '回复及时', '爽快'].map((impressionName, index) => ({
    id: index + 1,
    impressionName,
  })),
}))
answer(orderApi.evaluateSubmit, (request) => {
  const { voteStar, comment, impressList } = request.data
  rateOrder(findRequestedOrder(request), request.userId, { voteStar, comment, impressList })
  return succeed('评价成功')
})

/** Changes the address: after both sides have agreed, or at once before payment. */
function changeAddress(order: Order, userId: number, addressId: number) {
  // The address is looked up among those of `userId`, who must therefore be the side whose address
  // changes, not the one who confirms.
  const address = addressFor(userId, DeliveryType.mail, addressId)
  order.data[order.buyerId === userId ? 'buyerAddressJson' : 'sellerAddressJson'] = JSON.stringify(address)
}

/**
 * Indexed by `isConfirm`, so the order must match the codes of `AddressStep`.
 */
const changeTexts = ['我申请修改收货地址', '我同意修改收货地址', '我拒绝修改收货地址', '我取消了修改收货地址'] as const

// Handles both a direct change, sent without `isConfirm`, and the steps of a proposal: asked, then
// agreed, refused or withdrawn. An open proposal lives in `proposedAddresses`, with
// `changeAddressStatus` as its mark on the order, and both must be set and cleared together.
answer(orderApi.postChgAddressCard, (request) => {
  const order = findRequestedOrder(request)
  const { userId, data } = request
  if (!('isConfirm' in data)) return changeAddress(order, userId, data.addressId)
  const { isConfirm, addressId, jsonData } = data as AddressChangeStep
  // Proposals need a paid order on which `operatorUserId` is not set.
  if (order.status !== OrderStatus.paid || order.operatorUserId) fail(500, '订单已发货，无法修改地址')
  // An order can have only one open proposal.
  if (isConfirm === AddressStep.asked && order.data.changeAddressStatus) fail(500, '请等待对方处理')
  // Checks that the address is complete: only the proposing user can still complete it.
  if (isConfirm === AddressStep.asked) addressFor(userId, DeliveryType.mail, addressId)
  const { orderNo } = order
  const proposed = proposedAddresses.get(orderNo)
  // If A proposes to B, `to` is B. B agreeing gives true and false, which differ, so the step
  // passes; A withdrawing gives false and true and passes too. A agreeing to their own proposal
  // gives false twice and fails, as does B withdrawing it.
  if (isConfirm === AddressStep.asked)
    proposedAddresses.set(orderNo, { to: otherOf(order, userId), address: findAddress(userId, addressId) })
  // Only the other side may accept or refuse the proposal, and only the proposing user may withdraw it.
  else if (proposed?.address.addressId !== addressId || (proposed.to === userId) === (isConfirm === AddressStep.withdrawn))
    fail(500, '修改申请已失效')
  // The changed address is that of the proposing user.
  if (isConfirm === AddressStep.agreed) changeAddress(order, otherOf(order, userId), addressId)
  // Every answer ends the proposal. It is deleted after the address has been changed, so if that
  // fails, the proposal stays open.
  if (isConfirm !== AddressStep.asked) proposedAddresses.delete(orderNo)
  // The mark is 1 while an answer is awaited; clearing it allows a new proposal.
  order.data.changeAddressStatus = isConfirm === AddressStep.asked ? 1 : undefined
  // The applier is always the proposing user: when B agrees or refuses, that is A, although B
  // sends the notice.
  const applierId = isConfirm === AddressStep.agreed || isConfirm === AddressStep.refused ? otherOf(order, userId) : userId
  postNotice(order, {
    by: userId,
    applierId,
    about: 'address',
    text: changeTexts[isConfirm],
    subOrderStatus: isConfirm || undefined,
    jsonData,
  })
})

// Actions of other users. Without an `orderNo` they apply to the newest matching order, optionally of a `sellType`.

const orderAction = <Fields extends object>(
  name: string,
  status: readonly OrderStatus[],
  run: (order: Order, userId: number, fields: Fields) => void,
) =>
  act<Fields & { orderNo?: string; sellType?: SellType }>(name, ({ userId, data }) => {
    // These conditions guide only the search for an order. One named by `orderNo` is passed on
    // whatever its status or `sellType`.
    const isMatch = (order: Order) => status.includes(order.status) && (data.sellType === undefined || order.sellType === data.sellType)
    const order = data.orderNo ? findOrder(data.orderNo, userId) : ordersOf(userId).find(isMatch)
    if (!order) fail(500, '没有这样的订单')
    run(order, userId, data)
    // Described after the step has run, so the caller sees the new state.
    return describeOrder(order, userId)
  })

// Skips `startPayment`: no cashier bill is opened and no address is passed.
orderAction('pay order', [OrderStatus.unpaid], (order, userId) => payOrder(order, userId, billFor(order, userId)))
orderAction('ship order', [OrderStatus.paid], (order, userId) => shipOrder(order, userId))
orderAction('move parcel', [OrderStatus.shipped], (order, userId) => moveParcel(order, userId))
orderAction('receive order', [OrderStatus.shipped], (order, userId) => receiveOrder(order, userId))
orderAction('cancel order', [OrderStatus.unpaid, OrderStatus.paid], (order, userId) => cancelOrder(order, userId))
orderAction('agree cancel', [OrderStatus.paid], (order, userId) => answerCancel(order, userId, RefundStep.agreed))
// The default applies only to a missing `star`, so 0 stays a real rating.
orderAction<{ star?: 0 | 5 }>('rate order', [OrderStatus.done], (order, userId, { star = 5 }) =>
  rateOrder(order, userId, { voteStar: star, comment: '' }),
)
// Sets the status directly, without the step functions and whatever else they would do.
orderAction<{ status: OrderStatus }>('set order status', [OrderStatus.unpaid], (order, _, { status }) => void (order.status = status))
