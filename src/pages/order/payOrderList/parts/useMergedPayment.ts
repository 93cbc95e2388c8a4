import { computed, reactive, ref, shallowRef } from 'vue'
import { fetchOrder } from '@/components/order/fetchOrder'
import { unpaidTab } from '@/components/order/orderLists'
import { OrderListSide } from '@/components/order/orderWords'
import { needsAddress, readCoupons, readOrderData } from '@/components/order/readOrder'
import { storedVouchers, type ChosenVoucher } from '@/components/order/vouchers'
import type { Bill } from '@/components/payment/bill'
import { inYuan, redPacketTotal, voucherTotal } from '@/components/payment/payLines'
import { isPaidOrClosed, paymentState, type PaymentState } from '@/components/payment/paymentState'
import { pickVouchers, voucherIds } from '@/components/payment/pickVouchers'
import { tellClosed } from '@/components/payment/tellClosed'
import { useFees } from '@/components/payment/useFees'
import { useOfficialDelivery } from '@/components/payment/useOfficialDelivery'
import { usePayAddress } from '@/components/payment/usePayAddress'
import { usePayChoices } from '@/components/payment/usePayChoices'
import { usePaying } from '@/components/payment/usePaying'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { holdTaps } from '@/platform/taps'
import { isRateLimited, isUnanswered } from '@/serve/operation'
import { DeliveryType, orderApi, type BatchPayRequest, type OrderInfo } from '@/serve/order'
import { refreshAuctionBadge } from '@/services/badges'
import { usePayOrderStore, type OrderToPay } from '@/store/payOrder'
import { useUserStore } from '@/store/user'
import { picturesOf, thumbnail } from '@/utils/images'
import { splitList } from '@/utils/lists'
import { readText } from '@/utils/query'
import { isAddressMissing } from '@/serve/request'
import { mergedLines } from './mergedLines'

/** Pays several won auctions at once: one delivery and one address for all, and vouchers for each. */
export function useMergedPayment() {
  const page = usePage<'/pages/order/payOrderList/index'>()
  const { query } = page
  const store = usePayOrderStore()
  const user = useUserStore()

  const toPay = (record: OrderInfo): OrderToPay => {
    const cabinetBrief = record.cabinetBrief ?? record.sellerCabinetBrief
    return { ...record, cabinetBrief, img: thumbnail(picturesOf(cabinetBrief?.at(-1)?.imgs)[0]) }
  }

  /** Order numbers from the page's query. After a reload, the store is empty. */
  const queryOrderNos = splitList(readText(query.orderNos))
  const isStoreCurrent = queryOrderNos.length === 0 || store.payOrderList.map(({ orderNo }) => orderNo).join() === queryOrderNos.join()
  /** This page's own copy, because another payment page may open above it and change the store. */
  const orders = shallowRef(isStoreCurrent ? [...store.payOrderList] : [])
  const orderNos = () => orders.value.map(({ orderNo }) => orderNo)
  const firstNo = () => orderNos()[0] ?? ''

  /** Restores the store, so that pages above can open this page again. */
  page.onHide(() => store.changePayOrderList(orders.value))
  page.onUnload(() => store.changePayOrderList([]))

  // The user's choices

  const choices = usePayChoices()
  const vouchersOf = (records: readonly OrderToPay[]) => ({
    ...Object.fromEntries(records.map((order) => [order.orderNo, storedVouchers(order)])),
    ...choices.kept().vouchers,
  })
  const vouchers = shallowRef<Record<string, readonly ChosenVoucher[]>>(vouchersOf(orders.value))

  function takeVouchers(chosen: typeof vouchers.value) {
    vouchers.value = chosen
    choices.keep({ vouchers: chosen })
  }
  const usedVouchers = () =>
    orderNos().flatMap((orderNo) => {
      const ids = voucherIds(vouchers.value[orderNo] ?? [])
      return ids.length > 0 ? [[orderNo, ids] as const] : []
    })

  /** The common parameters of the requests for fees and for the payment. */
  function commonFields(
    diliveryType: DeliveryType,
    withVouchers = true,
  ): Pick<BatchPayRequest, 'orderNos' | 'diliveryType' | 'addressId' | 'couponUseInfo'> {
    const used = withVouchers ? usedVouchers() : []
    const addressId = needsAddress(diliveryType) ? address.address.value?.addressId : undefined
    return {
      orderNos: orderNos(),
      diliveryType,
      ...(addressId && { addressId }),
      ...(used.length > 0 && { couponUseInfo: Object.fromEntries(used) }),
    }
  }

  const fees = useFees(
    (withVouchers) =>
      orderApi.batchPayOrder(
        { isOnlyCalc: 1, payChannel: 'ALIPAY', ...commonFields(delivery.code.value, withVouchers) },
        { showMask: false },
      ),
    { areChosen: () => usedVouchers().length > 0, drop: () => takeVouchers({}) },
  )
  const delivery = useOfficialDelivery(() => orders.value, fees)
  const address = usePayAddress({ query: () => ({ orderNo: firstNo(), payOrderList: true }) })

  /** The order's discount before vouchers, in fen. */
  const redPacketOf = (order: OrderToPay) =>
    redPacketTotal(fees.detail?.couponUseInfo?.[order.orderNo]) || redPacketTotal(readCoupons(readOrderData(order).buyerCoupons))

  const chooseVouchers = (order: OrderToPay) =>
    pickVouchers(page, {
      order,
      chosen: vouchers.value[order.orderNo] ?? [],
      refused: fees.state === 'failed',
      taken: orderNos().flatMap((orderNo) =>
        orderNo === order.orderNo ? [] : (vouchers.value[orderNo] ?? []).map(({ couponId }) => couponId),
      ),
      payable: Math.max(0, order.buyerPay - redPacketOf(order)),
      choose(chosen) {
        takeVouchers({ ...vouchers.value, [order.orderNo]: chosen })
        return fees.compute()
      },
    })

  // Paying

  /** `settled`: some orders are paid, and the others closed. */
  const state = ref<PaymentState | 'settled'>('open')
  const lines = computed(() => mergedLines(fees.detail, delivery.code.value, { withVouchers: user.enableCoupon }))

  const bill = computed((): Bill | undefined => {
    if (fees.state !== 'known' || fees.detail?.payAmount === undefined) return undefined
    const { payAmount: due, balancePay: fromBalance = 0, couponUseInfo } = fees.detail
    const each = orders.value.map(({ orderNo, buyerPay }) => ({
      label: orderNo,
      amount: inYuan(buyerPay - voucherTotal(couponUseInfo?.[orderNo])),
    }))
    return { due, fromBalance, lines: [...each, ...lines.value] }
  })

  function show(open: OrderToPay[]) {
    orders.value = open
    page.keep({ orderNos: orderNos().join() })
  }

  /** Removes orders that were paid or closed elsewhere, because they block the payment of the others. */
  async function readOrders() {
    const previousOrders = orders.value
    const records = await Promise.all(previousOrders.map(({ orderNo }) => fetchOrder(orderNo)))
    const states = records.map((record) => record && paymentState(record))
    // An order that fails to load counts as open: only the backend closes an order.
    const open = previousOrders.flatMap((order, i) => (states[i] && states[i] !== 'open' ? [] : [records[i] ? toPay(records[i]) : order]))
    if (open.length === 0) return void (state.value = states.every((one) => one === states[0]) ? (states[0] ?? 'open') : 'settled')
    show(open)
    if (open.length === previousOrders.length) return
    holdTaps()
    toast(`有${previousOrders.length - open.length}笔订单已支付或已关闭，不再合并支付`, { duration: 3000 })
    await fees.compute()
  }

  /** Numbers of the orders that closed during the payment. */
  let closed: string[] = []

  /**
   * The orders are paid together. Returns true when all of them are paid except closed ones, and "closed" when all are closed. If
   * the first is unpaid, so are the others.
   */
  async function isPaid() {
    const readOutcome = async (orderNo: string) => {
      const order = await fetchOrder(orderNo)
      return order && isPaidOrClosed(order)
    }
    const first = await readOutcome(firstNo())
    if (!first) return first
    const all = [first, ...(await Promise.all(orderNos().slice(1).map(readOutcome)))]
    if (all.includes(false)) return false
    if (all.includes(undefined)) return undefined
    closed = orderNos().filter((_, i) => all[i] === 'closed')
    if (all.includes(true)) return true
    state.value = 'closed'
    return 'closed'
  }

  /** Reloads the fees. If the price has changed or the payment is no longer possible, also checks all orders. */
  async function reloadFees() {
    const before = fees.detail?.payAmount
    const [first] = await Promise.all([fetchOrder(firstNo()), fees.compute()])
    const isRepriced = before !== undefined && before !== fees.detail?.payAmount
    if (isRepriced || fees.state === 'failed' || (first && paymentState(first) !== 'open')) await readOrders()
  }

  let running: Promise<void> | undefined
  /** Calls during a refresh wait for that refresh instead of starting another. */
  const refresh = () => (running ??= reloadFees().finally(() => (running = undefined)))

  async function openOrders() {
    if (state.value === 'closed' || state.value === 'settled')
      await page.replace('/pages/my/myOrder/index', { type: OrderListSide.received, current: unpaidTab })
    else if (delivery.code.value === DeliveryType.storage) await page.replace('/pages/my/transferCardCabinet/index')
    else await page.replace('/pages/my/myOrder/index', { type: OrderListSide.received, current: 2 })
  }

  const paying = usePaying({
    orderNo: firstNo,
    isPaid,
    asksUserFirst: true,
    async paid() {
      state.value = 'paid'
      toast('支付成功', { icon: 'success' })
      void refreshAuctionBadge()
      const done = orderNos().filter((orderNo) => !closed.includes(orderNo))
      if (closed.length > 0) await tellClosed(`订单${done.join('、')}已支付，订单${closed.join('、')}在支付期间已关闭`)
      await openOrders()
    },
    contractReturnRoute: () => '/pages/order/payOrderList/index',
    needsAddress: () => needsAddress(delivery.code.value),
    address,
    bill: () => bill.value,
    async prepare() {
      const previousOrderNos = orderNos().join()
      await refresh()
      // When this returns false, the page already shows the reason.
      return state.value === 'open' && fees.state === 'known' && orderNos().join() === previousOrderNos
    },
    send: (how) => orderApi.batchPayOrder({ isOnlyCalc: 0, ...how, ...commonFields(delivery.paidCode.value) }),
    refused: (reply) => (isAddressMissing(reply) ? address.complete(reply?.message) : refresh()),
    resultPage: () => '/pages/order/orderDetail',
  })

  // Opening the page

  const loading = ref<'reading' | 'failed'>()
  let isReady = false

  async function start() {
    void (query.addressId ? address.take(query.addressId) : address.takeDefault())
    if (query.payOrderNo) await paying.checkOrder(firstNo())
    isReady = true
    // Paid orders have no fees.
    if (state.value === 'open') await refresh()
  }

  async function load() {
    loading.value = 'reading'
    const replies = await Promise.all(queryOrderNos.map((orderNo) => orderApi.getOrderDetail(orderNo, { hideLoading: true })))
    loading.value = replies.some((reply) => isUnanswered(reply) || isRateLimited(reply)) ? 'failed' : undefined
    if (loading.value) return
    // Leaves out orders that no longer exist.
    const found = replies.flatMap((reply) => (reply?.resultCode === 200 && reply.data ? [toPay(reply.data)] : []))
    if (found.length === 0) return
    orders.value = found
    vouchers.value = vouchersOf(found)
    await start()
  }

  if (orders.value.length > 0) {
    show(orders.value)
    void start()
  } else if (queryOrderNos.length > 0) void load()
  page.onShow(() => {
    if (isReady && !paying.busy) void refresh()
  })

  return reactive({
    orders,
    loading,
    load,
    state,
    lines,
    fees,
    paying,
    deliveryRows: delivery.rows,
    delivery: delivery.code,
    withAddress: computed(() => needsAddress(delivery.code.value)),
    address: address.address,
    pickAddress: address.pick,
    chooseVouchers,
    openOrders,
  })
}
