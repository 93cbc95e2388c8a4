/*
 * Drives the order sheets through a mounted page, as a user would. `Page` creates the steps and
 * hands them to the tests through `steps`; a test then starts a step, taps buttons by their text
 * or answers the dialogs, and compares the mocked requests and the calls of `refresh`.
 */
import { createApp, h, nextTick } from 'vue'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import PageHost from '@/platform/pages/PageHost.vue'
import { relaunch } from '@/platform/pages/stack'
import { startPages } from '@/platform/pages/start'
import { setStorage } from '@/platform/storage'
import { orderApi, OrderStatus, SellType, type OrderInfo } from '@/serve/order'
import { answer, fail, noReply } from '@/test-answers'
import OrderSheets from './OrderSheets.vue'
import { useOrderSteps, type OrderSteps } from './useOrderSteps'

const me = 10001
const order = (fields: Partial<OrderInfo> = {}): OrderInfo => ({
  orderId: 1,
  orderNo: '1',
  status: OrderStatus.paid,
  sellType: SellType.sale,
  diliveryType: 0,
  buyerId: me,
  sellerId: 10002,
  buyerPay: 100,
  sellerPay: 0,
  ...fields,
})

let steps: OrderSteps
const refresh = vi.fn<() => Promise<void>>()

const Page = {
  setup() {
    steps = useOrderSteps({ place: 'detail', refresh })
    return () => h(OrderSheets, { steps })
  },
}

const button = (name: string) =>
  [...document.querySelectorAll<HTMLElement>('[role=dialog] button')].find(({ textContent }) => textContent?.trim() === name)
/**
 * Waits for each button because sheets can open late, and lets Vue render one tap before the next.
 */
async function tap(...names: string[]) {
  for (const name of names) {
    await vi.waitUntil(() => button(name))
    button(name)?.click()
    await nextTick()
  }
}

beforeAll(() => {
  setStorage('token', 'a')
  setStorage('userId', me)
  void startPages(() => Promise.resolve(Page))
  createApp(PageHost).mount(document.body.appendChild(document.createElement('div')))
})
beforeEach(async () => {
  refresh.mockReset()
  await relaunch('pages/appHome/index')
})

// The first submission fails, and the sheet keeps its ticks. Tags 3 and 1 were ticked but are not
// sent with the bad rating. After the switch to a good one, tapping tag 3 again unticks it, which
// leaves `[1]`.
test('a good rating sends the ticked tags, a bad one none', async () => {
  answer(orderApi.getImpressionList, { impressionList: [1, 2, 3].map((id) => ({ id, impressionName: `tag ${id}` })) })
  const sent = answer(orderApi.evaluateSubmit, fail(500, '稍后再试'))
  await steps.take('rate', order())
  await tap('tag 3', 'tag 1', '扔差评', '提交')
  await vi.waitUntil(() => sent.length === 1 && !button('提交')?.hasAttribute('disabled'))
  const again = answer(orderApi.evaluateSubmit)
  await tap('赏好评', 'tag 3', '提交')
  await vi.waitUntil(() => refresh.mock.calls.length === 1)
  expect([...sent, ...again]).toEqual([
    { orderNo: '1', voteStar: 0, comment: '' },
    { orderNo: '1', voteStar: 5, comment: '', impressList: [1] },
  ])
})

// `notFound` is the number of questions still open after the lookup: 0 when the order shows a
// cancellation, finished or pending, and 1 when it is unchanged. `refresh` runs once in all three
// cases.
test.each<[string, Partial<OrderInfo>, number]>([
  ['is cancelled', { status: OrderStatus.cancelled }, 0],
  ['has a pending cancellation', { isMyStatus: true, jsonData: '{"refundStatus":1}' }, 0],
  ['is unchanged', {}, 1],
])('a cancellation gets no response, and the order %s', async (_, now, notFound) => {
  vi.useFakeTimers()
  const sent = answer(orderApi.cancelOrder, noReply)
  answer(orderApi.getOrderDetail, order(now))
  void steps.take('cancel', order())
  // Confirms the cancellation; a question found later is a new one.
  dialogs.questions[0]?.answer(true)
  await vi.runAllTimersAsync()
  expect([sent.length, dialogs.questions.length, refresh.mock.calls.length]).toEqual([1, notFound, 1])
  dialogs.questions[0]?.answer(false)
  vi.useRealTimers()
})
