/*
 * Runs the page on which a user has warehouse cards delivered and pays the shipping fee. Cards
 * come from the opener, or an existing order is loaded by the number in the query. Rates, total
 * and choice give the parcel, its fee, and the bill split between balance and payment. On paying,
 * `prepare` refreshes the balance, creates the order through `takeOut` if there is none, and lets
 * the payment go on only if the refreshed order is still open. `orderNo` ties these parts
 * together: once it is set, no second order is created.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import type { AmountLine } from '@/components/order/orderAmounts'
import { isAuction, readAddress, readOrderData } from '@/components/order/readOrder'
import type { DeliveryRow } from '@/components/payment/DeliveryCard.vue'
import { deduction, inYuan } from '@/components/payment/payLines'
import { paymentState } from '@/components/payment/paymentState'
import { useOrderRecord } from '@/components/payment/useOrderRecord'
import { usePayAddress } from '@/components/payment/usePayAddress'
import { usePaying, type Paying } from '@/components/payment/usePaying'
import { describeChosen, type ChosenCards } from '@/components/warehouse/wareCards'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import type { ApiResponse } from '@/serve/operation'
import { orderApi, type WareTakeOutRequest } from '@/serve/order'
import { createMoneyAction } from '@/services/outcome'
import { loadConfiguration } from '@/services/remoteConfiguration'
import { returnTo } from '@/services/returnTo'
import { leadToPayment } from '@/services/leadToPayment'
import { useUserStore } from '@/store/user'
import { addDecimal, centsToYuan, toFen } from '@/utils/money'
import { readText } from '@/utils/query'
import { isAddressMissing } from '@/serve/request'
import { sleep } from '@/utils/timing'
import { findTakeOut } from './findTakeOut'
import { defaultTransport, isFree, planParcel, readRates, splitFee, transportOf, type TransportChoice } from './postage'

const payers = [
  ['sender', '顺丰寄付'],
  ['receiver', '顺丰到付'],
] as const
const speeds = [
  ['land', '陆运'],
  ['air', '空运'],
] as const

/**
 * Orders and pays the delivery of cards from the transfer warehouse. Once an order exists, its total, transport and address replace
 * the user's choices.
 */
export function useTakeOut() {
  const page = usePage<'/pages/my/transferCardCabinet/getTransferCard'>()
  const user = useUserStore()

  const cards = shallowRef<ChosenCards>(describeChosen([]))
  /** The app has restarted during a payment: `paying.checkOrder` shows the result. */
  const hasRestarted = Boolean(page.query.payOrderNo)
  // The number of an interrupted payment takes precedence over that of an order kept for a reload.
  const record = useOrderRecord(readText(page.query.payOrderNo) || readText(page.query.orderNo))
  const { orderNo, order, failure } = record
  const isLoading = ref(false)

  /** Keeps the order's number in the page's query, so that a reload continues with the order. */
  function keepOrder(number: string) {
    orderNo.value = number
    // An empty number is removed from the query instead of being stored as an empty value.
    page.keep({ orderNo: number || undefined })
  }

  // Fees

  const choice = ref({ ...defaultTransport })
  const isLoadingRates = ref(false)
  // Undefined until the threshold and both fees are configured; without rates there is no parcel,
  // and so no new order.
  const rates = computed(() => readRates(user.appKVConfig))

  async function loadRates() {
    isLoadingRates.value = true
    await loadConfiguration()
    isLoadingRates.value = false
    if (!rates.value) toast('暂时无法获取运费，请稍后重试')
  }

  const briefs = computed(() => order.value?.sellerCabinetBrief ?? [])
  // The order's own cards take precedence over those sent by the opener. A price that can't be
  // read counts as 0.
  const total = computed(() =>
    briefs.value.length > 0 ? briefs.value.reduce((sum, { rmbPrice }) => addDecimal(sum, Number(rmbPrice) || 0), 0) : cards.value.prices,
  )
  const parcel = computed(() => rates.value && planParcel(total.value, rates.value, choice.value))
  /** In fen. */
  const fee = computed(() => (order.value ? Number(order.value.buyerPay) || 0 : parcel.value?.fee))
  /** The fee is taken from the wallet's balance first. Undefined until the balance is known. */
  const bill = computed(() => {
    // A free delivery needs no balance, so its bill is known at once. Otherwise a fee of 1800 with
    // a balance of 1000 gives 1000 from the balance and 800 due. `paying` is declared further
    // down, which works because a computed runs only when read: nothing may read `bill` before
    // then.
    const balance = fee.value === 0 ? 0 : paying.balance.fen
    return fee.value === undefined || balance === undefined ? undefined : splitFee(fee.value, balance)
  })

  const lines = computed((): AmountLine[] => [
    ...(order.value && isAuction(order.value) ? [] : [{ label: '卡片总价', amount: inYuan(toFen(total.value)) }]),
    { label: '运费', amount: inYuan(fee.value) },
    ...(bill.value?.fromBalance ? [deduction('余额抵扣', bill.value.fromBalance)] : []),
  ])

  const deliveryRows = computed((): DeliveryRow[] => {
    // With free shipping `planParcel` ignores the choice, so there is nothing to choose.
    if (rates.value && isFree(total.value, rates.value)) return []
    const { payer, speed } = choice.value
    /** An existing order can't be changed, so only its own option is shown. */
    const optionsToShow = <T extends readonly (readonly [string, string])[]>(options: T, chosen: string) =>
      orderNo.value ? options.filter(([value]) => value === chosen) : options
    return [
      {
        label: '邮寄付款方式',
        options: optionsToShow(payers, payer),
        chosen: payer,
        choose: (value: TransportChoice['payer']) => (choice.value.payer = value),
      },
      {
        label: '快递邮寄方式',
        options: optionsToShow(speeds, speed),
        chosen: speed,
        choose: (value: TransportChoice['speed']) => (choice.value.speed = value),
      },
    ]
  })

  // Order and payment

  const address = usePayAddress({ query: () => ({ isPrePay: true }) })

  async function finish() {
    toast('请求成功，等待中转仓发货', { duration: 2500 })
    await sleep(1000)
    await returnTo(page, '/pages/my/transferCardCabinet/index', {})
  }

  async function refused(reply: ApiResponse<unknown> | undefined) {
    // A missing address can be completed by the user. After other refusals an existing order is
    // read again, since its state may have changed.
    if (isAddressMissing(reply)) await address.complete(reply?.message)
    else if (orderNo.value) await record.refresh()
  }

  /** The unpaid order found by `findTakeOut`, when the response didn't contain its number. */
  let unpaidOrderNo: string | undefined
  // The money action understands only an `Outcome`, so an unpaid order is reported as true and its
  // number is kept aside for `done`. Each call overwrites the number, so one from an earlier
  // attempt can't be reused.
  async function findOrder(request: WareTakeOutRequest) {
    const outcome = await findTakeOut(request)
    unpaidOrderNo = typeof outcome === 'object' ? outcome.unpaid : undefined
    return typeof outcome === 'object' || outcome
  }

  const takeOut = createMoneyAction<WareTakeOutRequest, { order?: string }>({
    name: '取卡',
    send: (request) => orderApi.withDrawOutMyWareCard(request),
    hasHappened: findOrder,
    async done(data, request) {
      // The cards are now reserved, even if the fee is unpaid: the opener must deselect them.
      page.opener.emit('hasGetSuccess', { data: true })
      // A fee is due but neither the response nor an earlier check gave an order number, so the
      // order is looked up through its cards.
      if (fee.value && !data?.order && !unpaidOrderNo) await findOrder(request)
      keepOrder(String(data?.order ?? unpaidOrderNo ?? ''))
      // Without a number there is no order to pay here, so the page finishes. With one, `prepare`
      // carries on to the payment, unless the page was closed during the request: then the user is
      // led back to it.
      if (!orderNo.value) await finish()
      else if (page.isClosed) void leadToPayment(page, orderNo.value, { to: '/pages/my/transferCardCabinet/getTransferCard' })
    },
    failed: refused,
  })

  const paying: Paying = usePaying({
    ...record.payingOptions,
    asksUserFirst: true,
    paid: finish,
    contractReturnRoute: () => undefined,
    needsAddress: () => true,
    address,
    bill: () => bill.value,
    async prepare(canContinue) {
      // Skipped when the fee is 0, since the balance doesn't matter then.
      if (fee.value !== 0 && !(await paying.balance.refresh())) return false
      // Checked before the order is created, because the bill may have changed.
      if (!canContinue()) return false
      // A second attempt after a cancelled payment finds `orderNo` set and pays the same order.
      // Repeated card ids are sent once.
      if (!orderNo.value && parcel.value) {
        await takeOut({
          authenticNumber: [...new Set(cards.value.ids)],
          addressID: address.address.value?.addressId,
          transSportType: parcel.value.code,
          type: 0,
        })
      }
      // Still empty if the order was refused, or if `done` has already finished without a payment.
      if (!orderNo.value) return false
      // The order's current state decides: one that was paid or closed in the meantime must not be
      // paid again.
      const now = await record.refresh()
      if (!now) toast('网络异常，请重试')
      return now !== undefined && paymentState(now) === 'open'
    },
    send: (how) => orderApi.orderPay({ orderNo: orderNo.value, addressId: address.address.value?.addressId, ...how }),
    refused,
  })

  // Opening the page

  async function load() {
    isLoading.value = true
    const loaded = await record.load()
    isLoading.value = false
    if (!loaded) return
    const data = readOrderData(loaded)
    order.value = loaded
    // The order's transport replaces the user's choice; an unknown code leaves the choice as it
    // is.
    choice.value = { ...(transportOf(data.transportType) ?? choice.value) }
    const orderAddress = readAddress(data.buyerAddressJson)
    // An address in the query comes first, then the one stored in the order, then the user's
    // default.
    if (page.query.addressId) await address.take(page.query.addressId)
    else if (orderAddress) address.address.value = orderAddress
    else await address.takeDefault()
    // After a restart `paying.checkOrder` reports the result, so a second message is avoided.
    if (paymentState(loaded) === 'paid' && !hasRestarted) toast('该订单已支付完成', { duration: 2500 })
  }

  // The opener sends cards, with an order number if they already belong to an order. Without one,
  // a number kept earlier is cleared and the page starts a new delivery.
  page.opener.on('getCards', ({ orderNo: existingOrderNo = '', ...chosen }) => {
    cards.value = chosen
    keepOrder(existingOrderNo)
    void (existingOrderNo ? load() : address.takeDefault())
  })
  // The number comes from the query here, after a reload or a restart, so this doesn't wait for
  // the opener.
  if (orderNo.value) void load()
  if (hasRestarted) void paying.checkOrder(orderNo.value)
  /** True when there are neither cards nor an order: after a reload, or when the opener sends nothing. */
  const isMissing = ref(!page.hasOpener && !orderNo.value)
  page.onReady(async () => {
    // Gives the opener two seconds to send its cards before the page counts as empty.
    await sleep(2000)
    isMissing.value ||= cards.value.items.length === 0 && !orderNo.value
  })
  if (!rates.value) void loadRates()

  return reactive({
    cards: computed(() =>
      // The opener may have sent only one card of the order.
      briefs.value.length > cards.value.items.length
        ? briefs.value.map(({ cabinetId, title, imgs, rmbPrice }) => ({ key: cabinetId, number: undefined, title, imgs, price: rmbPrice }))
        : cards.value.items.map(({ authenticNumber, title, imgs, price = '' }) => ({
            key: authenticNumber,
            number: authenticNumber,
            title,
            imgs,
            price,
          })),
    ),
    state: computed(() => {
      // The order of these checks matters: a failure hides everything else, and an order's own
      // state outranks the cards. The check for missing cards is repeated here because they may
      // arrive after `isMissing` was set.
      if (failure.value !== undefined) return 'failed'
      if (order.value) return paymentState(order.value)
      if (isMissing.value && !orderNo.value && cards.value.items.length === 0) return 'missing'
      return cards.value.items.length > 0 && !isLoading.value ? 'open' : 'loading'
    }),
    failure,
    load,
    lines,
    deliveryRows,
    /** Total in yuan from which shipping is free. */
    threshold: computed(() => rates.value && centsToYuan(rates.value.free)),
    address: address.address,
    pickAddress: address.pick,
    fees: computed(() => ({
      state: bill.value
        ? ('known' as const)
        : isLoadingRates.value || paying.balance.isLoading
          ? ('reading' as const)
          : ('failed' as const),
      // Requests only what is still unknown. `??` keeps a balance of 0, which is a known value,
      // from being fetched again.
      compute: () => Promise.all([rates.value || loadRates(), paying.balance.fen ?? paying.balance.refresh()]),
    })),
    paying,
  })
}
