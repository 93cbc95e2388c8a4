import { computed, reactive, ref, shallowRef } from 'vue'
import { askOrder } from '@/components/order/askOrder'
import { deliveryOptions, isStoredOffer } from '@/components/order/deliveryChoice'
import {
  givenText,
  isAuction,
  isExchange,
  isOffer,
  isOfficial,
  needsAddress,
  readAddress,
  readCoupons,
  readOrderData,
  sideOf,
} from '@/components/order/readOrder'
import { detailPage } from '@/components/order/useOrderSteps'
import { keptVouchers, type ChosenVoucher } from '@/components/order/vouchers'
import { useFollowing } from '@/components/page/useFollowing'
import type { Bill } from '@/components/payment/bill'
import type { DeliveryRow } from '@/components/payment/DeliveryCard.vue'
import { isPaidOrClosed, paymentState } from '@/components/payment/paymentState'
import { deduction, redPacketTotal, voucherTotal } from '@/components/payment/payLines'
import { pickVouchers, voucherIds } from '@/components/payment/pickVouchers'
import { useFees } from '@/components/payment/useFees'
import { useOfficialDelivery } from '@/components/payment/useOfficialDelivery'
import { usePayAddress } from '@/components/payment/usePayAddress'
import { usePayChoices } from '@/components/payment/usePayChoices'
import { usePaying } from '@/components/payment/usePaying'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { DeliveryType, orderApi, type FeeDetail, type OrderInfo } from '@/serve/order'
import { dataOf, isUnanswered, type Reply } from '@/serve/operation'
import type { ShippingAddress } from '@/serve/user'
import { returnTo } from '@/services/returnTo'
import { leadToPayment } from '@/services/shell/leadToPayment'
import { currentUserId } from '@/utils/account'
import { readText } from '@/utils/query'
import { asGiven, readJson } from '@/platform/records'
import { refusesAddress } from '@/serve/request'
import { sleep } from '@/utils/timing'
import { orderLines, ownPay } from './orderLines'
import { createOrderMaker, termsOf, type PrePayOrderData } from './plannedOrder'

/** An order on its way to being paid; one that was only planned so far is made just before. */
export function useOrderToPay() {
  const page = usePage<'/pages/order/creatOrder/index'>()
  const { query } = page
  const isPlanned = !query.payOrderNo && Boolean(query.isPrePay)
  const orderNo = ref(readText(query.payOrderNo) || (isPlanned ? '' : readText(query.orderNo)))
  const order = shallowRef<OrderInfo>()
  /** What it costs and where it goes is there too, or takes long: lines that come later push the ways to pay from under a finger. */
  const isWhole = ref(false)
  const plan = shallowRef<PrePayOrderData>()
  const failure = ref<string>()
  /** Why there is nothing to pay here. */
  const missing = ref('')
  /** Shown as a dialog of its own: its card stays in the transfer warehouse. */
  const result = ref<'paid' | 'unpaid'>()

  const isBuyer = computed(() => order.value !== undefined && sideOf(order.value, currentUserId()) === 'buyer')
  const isOfficialAuction = computed(() => order.value !== undefined && isAuction(order.value) && isOfficial(order.value))
  const isStored = computed(() => order.value !== undefined && isStoredOffer(order.value))

  // What the user decides

  const choices = usePayChoices()
  const vouchers = shallowRef<readonly ChosenVoucher[]>([])
  const couponIds = () => (voucherIds(vouchers.value).length > 0 ? { couponIds: voucherIds(vouchers.value) } : {})
  function takeVouchers(chosen: readonly ChosenVoucher[]) {
    vouchers.value = chosen
    choices.keep({ vouchers: { [orderNo.value]: chosen } })
  }
  const fees = useFees(
    (withVouchers) =>
      orderNo.value
        ? orderApi.getOrderFeeDetail({
            orderNo: orderNo.value,
            ...(isOfficialAuction.value && { diliveryType: official.code.value }),
            ...(withVouchers && couponIds()),
          })
        : askPlanFees(),
    { areChosen: () => voucherIds(vouchers.value).length > 0, drop: () => takeVouchers([]) },
  )

  const official = useOfficialDelivery(() => (order.value ? [order.value] : []), fees)
  const plainDelivery = ref<DeliveryType>(DeliveryType.mail)
  const delivery = computed(() => (isOfficialAuction.value ? official.code.value : plainDelivery.value))

  const deliveryRows = computed((): readonly DeliveryRow[] => {
    if (!order.value) return []
    if (isOfficialAuction.value) return order.value.subType ? [] : official.rows.value
    const options = deliveryOptions(order.value)
    const choose = (code: DeliveryType) => {
      plainDelivery.value = code
      choices.keep({ delivery: code })
    }
    return options.length > 0 ? [{ label: '发货方式', options, chosen: plainDelivery.value, choose }] : []
  })

  const address = usePayAddress({
    query: () => (orderNo.value ? { orderNo: orderNo.value } : { isPrePay: true }),
    picked: keepAddress,
  })

  /** Won auctions keep the address that was chosen for them. */
  async function keepAddress({ addressId }: ShippingAddress) {
    if (!order.value || !isAuction(order.value)) return
    const reply = await orderApi.postChgAddressCard({ addressId, orderNo: orderNo.value })
    if (reply?.resultCode === 200) await refresh()
    else if (reply?.resultCode === 500) await completeAddress()
  }

  /** Until it is complete, the order's own address counts. */
  async function completeAddress() {
    await address.complete()
    await takeOwnAddress()
  }

  async function takeOwnAddress() {
    const own = order.value && !isExchange(order.value) ? readAddress(readOrderData(order.value).buyerAddressJson) : undefined
    if (own) address.address.value = own
    else await address.takeDefault()
  }

  const chooseVouchers = () =>
    order.value &&
    pickVouchers(page, {
      order: order.value,
      chosen: vouchers.value,
      refused: fees.state === 'failed',
      payable: Math.max(
        0,
        ownPay(order.value, isBuyer.value) -
          redPacketTotal(fees.detail ? fees.detail.coupon : readCoupons(readOrderData(order.value).buyerCoupons)),
      ),
      choose(chosen) {
        takeVouchers(chosen)
        return fees.compute()
      },
    })

  // Paying

  const lines = computed(() =>
    order.value ? orderLines(order.value, fees.detail, { isBuyer: isBuyer.value, delivery: delivery.value }) : [],
  )

  const bill = computed((): Bill | undefined => {
    if (!order.value || fees.state !== 'known' || fees.detail?.payAmount === undefined) return undefined
    const { payAmount: due, balancePay: fromBalance = 0, coupon } = fees.detail
    return {
      due,
      fromBalance,
      lines: [...lines.value, deduction('抵用券', voucherTotal(coupon))],
      deal: termsOf(order.value),
      given: givenText(order.value, currentUserId()),
    }
  })

  const makeOrder = createOrderMaker()

  /** Makes an order of the plan, once. Whoever has gone back meanwhile has agreed to it all the same. */
  async function create(): Promise<boolean> {
    if (orderNo.value) return true
    const made = await makeOrder(plan.value, order.value)
    if (!made) return false
    orderNo.value = made
    page.keep({ orderNo: made, isPrePay: undefined, plan: undefined })
    if (page.isClosed) void leadToPayment(page, made)
    return !page.isClosed
  }

  function keepPlan(now: OrderInfo, costs: FeeDetail) {
    plan.value = { ...plan.value, orderInfo: now, feeDetail: costs }
    page.keep({ plan: plan.value })
  }

  /** Without an order number the costs come with the plan itself. */
  async function askPlanFees(): Reply<FeeDetail> {
    const id = Number(plan.value?.negociationId)
    const reply = await (order.value && isOffer(order.value)
      ? orderApi.prePayQuoteItem({ offerId: id }, { silent: true })
      : orderApi.preSubmitOrder({ negociationId: id }, { silent: true }))
    if (!reply || isUnanswered(reply)) return undefined
    const { OrderInfo: now, FeeDetail: costs } = dataOf(reply) ?? {}
    // Refused: there may be an order already, which is found when it is made.
    if (!now || !costs) return { resultCode: 200, message: '', data: readJson(plan.value?.feeDetail, asGiven<FeeDetail>) }
    keepPlan(now, costs)
    if (order.value && termsOf(now) === termsOf(order.value)) order.value = now
    else void take(now)
    return { ...reply, data: costs }
  }

  /** The other side may have changed the plan, and an order that costs nothing is concluded by being made. False without a response. */
  async function readPlanAgain(): Promise<boolean> {
    if (orderNo.value || !plan.value || !order.value || isOffer(order.value)) return true
    const reply = await orderApi.preSubmitOrder({ negociationId: Number(plan.value.negociationId) })
    if (isUnanswered(reply)) {
      toast('网络异常，请重试')
      return false
    }
    const { OrderInfo: now, FeeDetail: costs } = dataOf(reply) ?? {}
    // Refused: there may be an order already, which is found when it is made. Another price is noticed before it is paid.
    if (!now || !costs || termsOf(now) === termsOf(order.value)) return true
    keepPlan(now, costs)
    fees.take(costs)
    await take(now)
    return true
  }

  /** It may have been paid, closed or changed elsewhere, and its vouchers used. */
  async function readAgain(): Promise<boolean> {
    const before = order.value && termsOf(order.value)
    const [now] = await Promise.all([askOrder(orderNo.value), fees.compute()])
    if (!now) toast('网络异常，请重试')
    else order.value = now
    const state = now && paymentState(now)
    if (state === 'paid') await openPaid()
    if (!now || state !== 'open') return false
    // It may travel in other ways now.
    if (termsOf(now) !== before) await take(now)
    return fees.state !== 'failed'
  }

  const paying = usePaying({
    orderNo: () => orderNo.value,
    async isPaid(number) {
      const now = await askOrder(number)
      if (now) order.value = now
      return now && isPaidOrClosed(now)
    },
    paid() {
      if (isStored.value) return void (result.value = 'paid')
      toast('支付成功', { icon: 'success' })
      return openPaid()
    },
    unpaid: () => isStored.value && (result.value = 'unpaid'),
    contractLeadsBack: () => (order.value && isAuction(order.value) ? `/pages/order/creatOrder/index?orderNo=${orderNo.value}` : undefined),
    needsAddress: () => needsAddress(delivery.value),
    address,
    bill: () => bill.value,
    prepare: async (mayGoOn) => mayGoOn() && (await readPlanAgain()) && mayGoOn() && (await create()) && readAgain(),
    send({ payChannel, redirectUrl }) {
      const diliveryType = isOfficialAuction.value ? official.paidCode.value : plainDelivery.value
      const to = needsAddress(diliveryType) ? { addressId: address.address.value?.addressId } : {}
      return orderApi.orderPay({
        orderNo: orderNo.value,
        diliveryType,
        payChannel,
        isSeller: !isBuyer.value,
        redirectUrl,
        ...to,
        ...couponIds(),
      })
    },
    async refused(reply) {
      if (reply?.resultCode === 801) {
        toast(reply.message || '支付超时')
        await Promise.all([refresh(), sleep(2000)])
        // Most often somebody has paid it already.
        if (order.value && paymentState(order.value) === 'paid') await openPaid()
        else await page.back()
      } else if (refusesAddress(reply)) await completeAddress()
      else await refresh()
    },
    resultPage: () => `/pages/order/orderDetail?orderNo=${orderNo.value}`,
  })

  // Coming and going

  const openDetail = async () => void (order.value && (await returnTo(page, detailPage(order.value), { orderNo: orderNo.value })))

  /** Cards that stay with the platform are found in its warehouse. */
  const openPaid = async () =>
    void (order.value?.diliveryType === DeliveryType.storage
      ? await page.replace('/pages/my/transferCardCabinet/index')
      : await openDetail())

  async function cancel() {
    // One that was made here is shown: no page beneath knows that it waits for its payment.
    const isNew = isPlanned && orderNo.value !== ''
    const goesBack = !isNew && (isPlanned || (order.value !== undefined && isOffer(order.value)))
    if (!goesBack || !(await page.back())) await openDetail()
  }

  async function take(record: OrderInfo) {
    order.value = record
    failure.value = undefined
    if (paymentState(record) === 'open') {
      const codes = deliveryOptions(record).map(([code]) => code)
      const kept = choices.kept()
      const wanted = [kept.delivery, record.diliveryType].find((code) => code !== undefined && codes.includes(code))
      plainDelivery.value = wanted ?? codes[0] ?? record.diliveryType
      if (!isOffer(record)) vouchers.value = kept.vouchers?.[orderNo.value] ?? keptVouchers(record)
      const parts = [orderNo.value && fees.compute(), query.addressId ? address.take(query.addressId) : takeOwnAddress()]
      await Promise.race([Promise.all(parts), sleep(1000)])
    }
    isWhole.value = true
  }

  async function load() {
    failure.value = undefined
    const reply = await orderApi.getOrderDetail(orderNo.value, { hideLoading: true })
    if (reply?.resultCode === 200 && reply.data) await take(reply.data)
    else failure.value = reply?.message ?? ''
  }

  /** It may have been paid elsewhere, or its vouchers used: from another phone, or from a page over this one. What was chosen stays. */
  async function refresh() {
    const now = orderNo.value ? await askOrder(orderNo.value) : undefined
    if (!now) return
    order.value = now
    if (paymentState(now) === 'open') await fees.compute()
  }

  // The other side may cancel it while the user is still choosing how to pay.
  useFollowing(
    async (ask) => {
      const shown = order.value
      if (!shown || !orderNo.value) return true
      const now = await askOrder(orderNo.value, ask)
      if (now && order.value === shown && !paying.busy && JSON.stringify(now) !== JSON.stringify(shown)) await refresh()
      return now !== undefined
    },
    { live: () => order.value !== undefined && paymentState(order.value) === 'open' },
  )

  const noPlan = '获取交易信息失败，请返回后重新下单'

  if (isPlanned) {
    const takePlan = (data: PrePayOrderData) => {
      const record = readJson(data.orderInfo, asGiven<OrderInfo>)
      missing.value = record ? '' : noPlan
      if (!record) return
      plan.value = data
      page.keep({ plan: data })
      fees.take(readJson(data.feeDetail, asGiven<FeeDetail>))
      void take(record)
    }
    // After a new start nobody tells it any more. An address can't hold one.
    if (typeof query.plan === 'object') takePlan(query.plan)
    page.opener.on('preData', takePlan)
    page.onReady(async () => {
      await sleep(2000)
      if (!order.value) missing.value = noPlan
    })
  } else if (orderNo.value) void load()
  else missing.value = '订单不存在'
  if (query.payOrderNo) void paying.read(orderNo.value)

  return reactive({
    order,
    isWhole,
    state: computed(() => order.value && paymentState(order.value)),
    failure,
    missing,
    result,
    isPlanned: computed(() => isPlanned && !orderNo.value),
    isBuyer,
    isOfficialAuction,
    delivery,
    deliveryRows,
    withAddress: computed(() => needsAddress(delivery.value)),
    address: address.address,
    pickAddress: address.pick,
    chooseVouchers,
    fees,
    lines,
    paying,
    load,
    cancel,
    openPaid,
  })
}
