/*
 * Runs the merged payment on a mounted page host, with the backend's replies set by `answer`. One
 * stub component serves as the page: its setup stores the page and a new `useMergedPayment` in the
 * shared variables `page` and `merged`. A test sets the answers, relaunches, fills the store
 * before the setup copies it, and waits until `merged` is a new object, because the old one
 * belongs to the previous page.
 */
import { createPinia, setActivePinia } from 'pinia'
import { createApp } from 'vue'
import { beforeAll, expect, test, vi } from 'vitest'
import PageHost from '@/platform/pages/PageHost.vue'
import { dialogs } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { relaunch, setInFront } from '@/platform/pages/stack'
import { startPages } from '@/platform/pages/start'
import { orderApi, type OrderInfo } from '@/serve/order'
import { userApi } from '@/serve/user'
import { usePayOrderStore } from '@/store/payOrder'
import { answer, fail } from '@/test-answers'
import { useMergedPayment } from './useMergedPayment'

let page: ReturnType<typeof usePage<'/pages/my/discountCoupon/index'>>
let merged: ReturnType<typeof useMergedPayment>
const pinia = createPinia()

beforeAll(async () => {
  setActivePinia(pinia)
  answer(orderApi.getBalance)
  answer(orderApi.getPayChannelList)
  const Page = {
    setup() {
      page = usePage<'/pages/my/discountCoupon/index'>()
      merged = useMergedPayment()
      return () => undefined
    },
  }
  void startPages(() => Promise.resolve(Page))
  createApp(PageHost)
    .use(pinia)
    .mount(document.body.appendChild(document.createElement('div')))
  await vi.waitUntil(() => merged)
  // Lets the promise callbacks already queued by the first page run before a test changes the
  // answers.
  await new Promise(setImmediate)
})

const order = (orderNo: string) => ({ orderNo, orderId: Number(orderNo), buyerPay: 100, sellType: 4 }) as OrderInfo

// The maps give each order's status, and undefined makes its request fail. In the first row the
// fees for 1, 2 and 3 are refused, so the orders are read, 1 is dropped, and the fees for 2 and 3
// load.
test.each([
  ['an order paid elsewhere is removed once, even if several refreshes find it', { 1: 2, 2: 1, 3: 1 }, ['open', ['2', '3']]],
  ['paid and closed orders together have the state "settled"', { 1: 2, 2: 5, 3: 5 }, ['settled', ['1', '2', '3']]],
  ['an order that fails to load counts as open', { 1: 5, 2: undefined, 3: undefined }, ['open', ['2', '3']]],
])('in a merged payment, %s', async (_, states: Record<string, number | undefined>, outcome) => {
  answer(orderApi.getOrderDetail, ({ orderNo = '' }) =>
    states[orderNo] ? { ...order(orderNo), status: states[orderNo] as OrderInfo['status'] } : fail(500, '系统繁忙'),
  )
  answer(orderApi.batchPayOrder, ({ orderNos }) =>
    orderNos.every((one) => states[one] !== 2 && states[one] !== 5) ? { payAmount: 200 } : fail(500, '部分订单已支付'),
  )
  answer(userApi.getDefaultAddress)
  answer(orderApi.getBalance)
  answer(orderApi.getPayChannelList)
  void relaunch('pages/order/payOrderList/index')
  // The previous page has emptied the store.
  usePayOrderStore().changePayOrderList(['1', '2', '3'].map(order))
  const before = merged
  await vi.waitUntil(() => merged !== before)
  // The app returns to the foreground several times during the request.
  for (let i = 0; i < 3; i++) {
    // Refreshes that overlap share one promise, so order 1 is dropped by a single reload.
    setInFront(false)
    setInFront(true)
    await Promise.resolve()
  }
  // Settled orders never get known fees, so the state must be able to end the wait too.
  await vi.waitUntil(() => merged.state !== 'open' || merged.fees.state === 'known')
  expect([merged.state, merged.orders.map(({ orderNo }) => orderNo)]).toEqual(outcome)
})

test('vouchers above the amount left after the red packet need a confirmation', async () => {
  const one = { ...order('1'), buyerPay: 6000 }
  answer(orderApi.getOrderDetail, { ...one, status: 1 })
  // The red packet leaves 6000 - 5000 = 1000 to pay, less than the 2000 + 3000 of the vouchers
  // chosen below.
  answer(orderApi.batchPayOrder, { payAmount: 1000, couponUseInfo: { 1: [{ couponId: 1, couponType: 1, deductAmount: 5000 }] } })
  void relaunch('pages/order/payOrderList/index')
  usePayOrderStore().changePayOrderList([one])
  const before = merged
  await vi.waitUntil(() => merged !== before && merged.fees.state === 'known')
  // The voucher page runs the same setup and overwrites `page`, so the event below is emitted from
  // that page.
  const opener = page
  void merged.chooseVouchers(one)
  await vi.waitUntil(() => page !== opener)
  page.opener.emit(
    'selCoupons',
    [2000, 3000].map((amount, couponId) => ({ couponId, amount })),
  )
  void page.back()
  await vi.waitUntil(() => dialogs.questions.length > 0)
  expect(dialogs.questions[0]?.content).toBe('确定使用多余的红包吗？')
})
