import { computed, reactive, ref, shallowRef } from 'vue'
import { askOrder } from '@/components/order/askOrder'
import { unpaidTab } from '@/components/order/orderLists'
import { needsAddress } from '@/components/order/readOrder'
import { keptVouchers, type ChosenVoucher } from '@/components/order/vouchers'
import { paymentState, type PaymentState } from '@/components/payment/paymentState'
import { pickVouchers, voucherIds } from '@/components/payment/pickVouchers'
import { useFees } from '@/components/payment/useFees'
import { useOfficialDelivery } from '@/components/payment/useOfficialDelivery'
import { usePayAddress } from '@/components/payment/usePayAddress'
import { usePaying } from '@/components/payment/usePaying'
import { usePage } from '@/platform/pages'
import { DeliveryType, orderApi, type BatchPayRequest } from '@/serve/order'
import { refreshAuctionBadge } from '@/services/badges'
import { usePayOrderStore, type OrderToPay } from '@/store/payOrder'

/** Several won auctions, paid at once: one delivery and one address for all, vouchers for each. */
export function useMergedPayment() {
  const page = usePage<'/pages/order/payOrderList/index'>()
  const { query } = page
  const store = usePayOrderStore()

  /** This page's own: another one may be opened over it, with the same orders or with others. */
  const orders = shallowRef([...((query.isOrderList ? store.bankPayOrderList : store.payOrderList) as OrderToPay[])])
  if (query.isOrderList) store.changeBankPayOrderList([])
  const orderNos = () => orders.value.map(({ orderNo }) => orderNo)
  const firstNo = orderNos()[0] ?? ''

  /** Pages over this one may lead to it anew. */
  page.onHide(() => store.changePayOrderList(orders.value))
  page.onUnload(() => store.changePayOrderList([]))

  // What the user decides

  const vouchers = shallowRef<Record<string, readonly ChosenVoucher[]>>(Object.fromEntries(orders.value.map((order) => [order.orderNo, keptVouchers(order)])))

  /** All that computing and paying have in common. */
  function describe(diliveryType: DeliveryType): Pick<BatchPayRequest, 'orderNos' | 'diliveryType' | 'addressId' | 'couponUseInfo'> {
    const used = orderNos().flatMap((orderNo) => {
      const ids = voucherIds(vouchers.value[orderNo] ?? [])
      return ids.length > 0 ? [[orderNo, ids] as const] : []
    })
    const addressId = needsAddress(diliveryType) ? address.address.value?.addressId : undefined
    return { orderNos: orderNos(), diliveryType, ...(addressId && { addressId }), ...(used.length > 0 && { couponUseInfo: Object.fromEntries(used) }) }
  }

  const fees = useFees(() => orderApi.batchPayOrder({ isOnlyCalc: 1, payChannel: 'ALIPAY', ...describe(delivery.code.value) }, { showMask: false }))
  const delivery = useOfficialDelivery(() => orders.value, fees)
  const address = usePayAddress({ query: () => ({ orderNo: firstNo, payOrderList: true }) })

  const chooseVouchers = (order: OrderToPay) =>
    pickVouchers(page, {
      order,
      chosen: vouchers.value[order.orderNo] ?? [],
      taken: Object.entries(vouchers.value).flatMap(([orderNo, chosen]) => (orderNo === order.orderNo ? [] : chosen.map(({ couponId }) => couponId))),
      payable: order.buyerPay,
      choose(chosen) {
        vouchers.value = { ...vouchers.value, [order.orderNo]: chosen }
        return fees.compute()
      },
    })

  // Paying: the first order stands for all

  const state = ref<PaymentState>('open')

  async function readState(orderNo = firstNo) {
    const first = await askOrder(orderNo)
    if (first) state.value = paymentState(first)
    return first && state.value === 'paid'
  }

  /** One that was paid or closed elsewhere holds up all others. */
  async function leaveOutSettled() {
    const now = await Promise.all(orderNos().map(askOrder))
    const open = orders.value.filter((_, i) => !now[i] || paymentState(now[i]) === 'open')
    if (open.length === 0 || open.length === orders.value.length) return
    orders.value = open
    await fees.compute()
  }

  /** Vouchers may have been used elsewhere meanwhile. */
  async function refresh() {
    await Promise.all([readState(), fees.compute()])
    if (state.value === 'open' && fees.state === 'failed') await leaveOutSettled()
  }

  async function openOrders() {
    if (state.value === 'closed') await page.replace('/pages/my/myOrder/index', { type: 2, current: unpaidTab })
    else if (delivery.code.value === DeliveryType.storage) await page.replace('/pages/my/transferCardCabinet/index')
    else await page.replace('/pages/my/myOrder/index', { type: 2, current: 2 })
  }

  const paying = usePaying({
    orderNo: () => firstNo,
    isPaid: readState,
    asksFirst: true,
    async paid() {
      void refreshAuctionBadge()
      await openOrders()
    },
    contractLeadsBack: () => '/pages/order/payOrderList/index',
    needsAddress: () => needsAddress(delivery.code.value),
    address,
    send({ payChannel, redirectUrl }) {
      // The cashier takes this page's place, and its successor needs them.
      if (payChannel === 'AGGPAY') store.changeBankPayOrderList(orders.value)
      return orderApi.batchPayOrder({ isOnlyCalc: 0, payChannel, redirectUrl, ...describe(delivery.paidCode.value) })
    },
    refused: (reply) => (reply?.resultCode === 500 && reply.message.includes('地址') ? address.complete() : refresh()),
    resultPage: () => '/pages/order/orderDetail',
    flags: () => ({ isOrderList: '1' }),
  })

  /** What is paid has no price any more: it is asked for only afterwards. */
  async function lookUp() {
    await paying.read(firstNo)
    if (state.value === 'open') await fees.compute()
  }

  if (orders.value.length > 0) {
    void (query.addressId ? address.take(query.addressId) : address.takeDefault())
    if (query.isOrderList) void lookUp()
    page.onShow(() => {
      if (!paying.busy) void refresh()
    })
  }

  return reactive({
    orders,
    state,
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
