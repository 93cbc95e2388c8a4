import { computed, reactive, ref } from 'vue'
import { deliveryNames } from '@/components/chat/trade/tradePlan'
import { fetchOrder } from '@/components/order/fetchOrder'
import { isStoredOffer } from '@/components/order/deliveryChoice'
import { givenText, isAuction, isExchange, isOffer, needsAddress, sideOf } from '@/components/order/readOrder'
import { detailPage } from '@/components/order/useOrderSteps'
import { useAutoRefresh } from '@/components/page/useAutoRefresh'
import type { Bill } from '@/components/payment/bill'
import { deduction, voucherTotal } from '@/components/payment/payLines'
import { paymentState } from '@/components/payment/paymentState'
import { useFees, type Fees } from '@/components/payment/useFees'
import { useOrderRecord } from '@/components/payment/useOrderRecord'
import { usePaying } from '@/components/payment/usePaying'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { DeliveryType, orderApi, type OrderInfo } from '@/serve/order'
import { isAddressMissing } from '@/serve/request'
import { returnTo } from '@/services/returnTo'
import { currentUserId } from '@/utils/account'
import { readText } from '@/utils/query'
import { sleep } from '@/utils/timing'
import { orderLines } from './orderLines'
import { termsOf } from './plannedOrder'
import { useOrderChoices } from './useOrderChoices'
import { usePlannedOrder } from './usePlannedOrder'

/** Pays one order. A planned order is created just before its payment. */
export function useOrderToPay() {
  const page = usePage<'/pages/order/creatOrder/index'>()
  const { query } = page
  const isPlanned = !query.payOrderNo && Boolean(query.isPrePay)
  const record = useOrderRecord(readText(query.payOrderNo) || (isPlanned ? '' : readText(query.orderNo)))
  const { orderNo, order, failure } = record
  /**
   * True when fees and address are loaded, or after a timeout. Lines that appear later would move the payment methods under the
   * user's finger.
   */
  const isReady = ref(false)
  /** The result of paying for a card that stays in the transfer warehouse. It is shown as a dialog. */
  const result = ref<'paid' | 'unpaid'>()

  const isBuyer = computed(() => order.value !== undefined && sideOf(order.value, currentUserId()) === 'buyer')
  const isStored = computed(() => order.value !== undefined && isStoredOffer(order.value))

  const couponIds = () => (choices.voucherIds().length > 0 ? { couponIds: choices.voucherIds() } : {})
  const fees: Fees = useFees(
    (withVouchers) =>
      orderNo.value
        ? orderApi.getOrderFeeDetail({
            orderNo: orderNo.value,
            ...(choices.isOfficialAuction.value && { diliveryType: choices.delivery.value }),
            ...(withVouchers && couponIds()),
          })
        : plan.loadFees(),
    { areChosen: () => choices.voucherIds().length > 0, drop: () => choices.dropVouchers() },
  )
  const choices = useOrderChoices(record, { fees, isBuyer: () => isBuyer.value, refresh })
  const plan = usePlannedOrder(record, { fees, show })

  // Reading the order

  async function show(shown: OrderInfo) {
    order.value = shown
    failure.value = undefined
    if (paymentState(shown) === 'open') await Promise.race([choices.start(shown), sleep(1000)])
    isReady.value = true
  }

  async function load() {
    const found = await record.load()
    if (found) await show(found)
  }

  /** Reloads the order and its fees, which can change on another phone or on a page above. Keeps the user's choices. */
  async function refresh() {
    const now = orderNo.value ? await fetchOrder(orderNo.value) : undefined
    if (!now) return
    order.value = now
    if (paymentState(now) === 'open') await fees.compute()
  }

  /** Reloads the order before its payment. Returns false when it can't be paid any more, or its fees are unknown. */
  async function checkPayable(): Promise<boolean> {
    const before = order.value && termsOf(order.value)
    const [now] = await Promise.all([fetchOrder(orderNo.value), fees.compute()])
    if (!now) toast('网络异常，请重试')
    else order.value = now
    const state = now && paymentState(now)
    if (state === 'paid') await openPaid()
    if (!now || state !== 'open') return false
    if (isExchange(now) && !(now.diliveryType in deliveryNames)) {
      toast('发货方式有误，请取消订单后重新提出方案', { duration: 3000 })
      return false
    }
    // Changed terms may allow other delivery options.
    if (termsOf(now) !== before) await show(now)
    return fees.state !== 'failed'
  }

  // Paying

  const lines = computed(() =>
    order.value ? orderLines(order.value, fees.detail, { isBuyer: isBuyer.value, delivery: choices.delivery.value }) : [],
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

  const paying = usePaying({
    ...record.payingOptions,
    paid() {
      if (isStored.value) return void (result.value = 'paid')
      toast('支付成功', { icon: 'success' })
      return openPaid()
    },
    unpaid: () => isStored.value && (result.value = 'unpaid'),
    contractReturnRoute: () =>
      order.value && isAuction(order.value) ? `/pages/order/creatOrder/index?orderNo=${orderNo.value}` : undefined,
    needsAddress: () => needsAddress(choices.delivery.value),
    address: choices.address,
    bill: () => bill.value,
    prepare: async (canContinue) => canContinue() && (await plan.reload()) && canContinue() && (await plan.create()) && checkPayable(),
    send({ payChannel, redirectUrl }) {
      const diliveryType = choices.paidDelivery.value
      const to = needsAddress(diliveryType) ? { addressId: choices.address.address.value?.addressId } : {}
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
        // The usual reason is that the order has been paid already.
        if (order.value && paymentState(order.value) === 'paid') await openPaid()
        else await page.back()
      } else if (isAddressMissing(reply)) await choices.completeAddress(reply?.message)
      else await refresh()
    },
  })

  // Leaving the page

  const openDetail = async () => void (order.value && (await returnTo(page, detailPage(order.value), { orderNo: orderNo.value })))

  /** Opens the transfer warehouse if the cards are stored there, otherwise the order. */
  const openPaid = async () =>
    void (order.value?.diliveryType === DeliveryType.storage
      ? await page.replace('/pages/my/transferCardCabinet/index')
      : await openDetail())

  async function cancel() {
    // Opens a new order instead of going back: the page below doesn't know that the order exists.
    const isNew = isPlanned && orderNo.value !== ''
    const goesBack = !isNew && (isPlanned || (order.value !== undefined && isOffer(order.value)))
    if (!goesBack || !(await page.back())) await openDetail()
  }

  // The other side may cancel the order while the user is still choosing how to pay.
  useAutoRefresh(
    async (loadOptions) => {
      const shown = order.value
      if (!shown || !orderNo.value) return true
      const now = await fetchOrder(orderNo.value, loadOptions)
      if (now && order.value === shown && !paying.busy && JSON.stringify(now) !== JSON.stringify(shown)) await refresh()
      return now !== undefined
    },
    { pollWhile: () => order.value !== undefined && paymentState(order.value) === 'open' },
  )

  if (isPlanned) plan.receive()
  else if (orderNo.value) void load()
  if (query.payOrderNo) void paying.checkOrder(orderNo.value)

  return reactive({
    order,
    isReady,
    state: computed(() => order.value && paymentState(order.value)),
    failure,
    /** Why there is nothing to pay on this page. */
    missing: computed(() => {
      if (isPlanned) return plan.isMissing.value ? '获取交易信息失败，请返回后重新下单' : ''
      return orderNo.value ? '' : '订单不存在'
    }),
    result,
    isPlanned: computed(() => isPlanned && !orderNo.value),
    isBuyer,
    isOfficialAuction: choices.isOfficialAuction,
    delivery: choices.delivery,
    deliveryRows: choices.deliveryRows,
    withAddress: computed(() => needsAddress(choices.delivery.value)),
    address: choices.address.address,
    pickAddress: choices.address.pick,
    chooseVouchers: choices.chooseVouchers,
    fees,
    lines,
    paying,
    load,
    cancel,
    openPaid,
  })
}
