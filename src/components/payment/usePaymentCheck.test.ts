/*
 * Drives `usePaymentCheck` through a real page host, with a page that renders nothing and hands
 * its result to `payment`. `visitPayer` opens a fresh page, starts a payment, then hides and shows
 * the app once per answer and collects the questions and toasts. Each relaunch runs `setup` again
 * and replaces `payment`, so no state of the composable passes from one visit to the next. Time is
 * faked, so it must be advanced for checks and dialogs to proceed.
 */
import { createApp } from 'vue'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import PageHost from '@/platform/pages/PageHost.vue'
import { back, open, relaunch, setInFront } from '@/platform/pages/stack'
import { startPages } from '@/platform/pages/start'
import { usePaymentCheck } from './usePaymentCheck'

/**
 * `vi.mock` is moved above the imports, so the mock that its factory uses must be hoisted too. The
 * result `true` makes `openPayment` keep the order as pending.
 */
const launchPayment = vi.hoisted(() => vi.fn(async () => true))
vi.mock('@/services/payment', () => ({ launchPayment }))

let payment: ReturnType<typeof usePaymentCheck>
let asksUserFirst: boolean
const paid = vi.fn()
const isPaid = vi.fn<() => Promise<boolean | undefined>>()

const Page = {
  setup() {
    payment = usePaymentCheck({ isPaid, paid, asksUserFirst })
    return () => undefined
  },
}

beforeAll(() => {
  void startPages(() => Promise.resolve(Page))
  createApp(PageHost).mount(document.body.appendChild(document.createElement('div')))
})
beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

/** Opens the payment app, then returns to the page once for each answer. Returns all messages shown. */
async function visitPayer({ first, found, answers }: { first: boolean; found: (boolean | undefined)[]; answers: boolean[] }) {
  // Must be set before `relaunch`, because `setup` passes it on only once.
  asksUserFirst = first
  paid.mockReset()
  // Also drops queued answers that an earlier test left unused. When the queue is empty, `isPaid`
  // gives undefined, which counts as a failed request.
  isPaid.mockReset()
  for (const state of found) isPaid.mockResolvedValueOnce(state)
  await Promise.all([relaunch('pages/appHome/index'), vi.runAllTimersAsync()])
  await payment.openPayment('12', { payUrl: 'https://pay.example.com' }, { payChannel: 'ALIPAY', resultPage: '/' })
  const said: string[] = []
  for (const answer of answers) {
    // Showing the app again fires `onShow`, which starts the check of the pending order.
    setInFront(false)
    setInFront(true)
    await vi.advanceTimersByTimeAsync(3000)
    const question = dialogs.questions.at(-1)
    said.push(question ? question.title || question.content : '')
    question?.answer(answer)
    // Just longer than the 500 ms that `askUser` sleeps before its toast.
    await vi.advanceTimersByTimeAsync(600)
    said.push(dialogs.toast?.text ?? '')
    await vi.runAllTimersAsync()
  }
  return { said: said.filter(Boolean), times: paid.mock.calls.length }
}

const [doYou, noIdea, failed] = ['请问您支付了吗？', '暂时无法确认支付结果', '支付失败，请确认您已付款？']

// In the second case, the first return uses up three `false` answers before the question. The
// second return checks silently, because `isAsked` is set, and finds `true`. An unknown result
// leaves `isAsked` false, which is why `noIdea` appears twice.
test.each([
  ['has paid', { first: false, found: [false, true], answers: [true] }, [], 1],
  [
    'says that they have not paid; the payment arrives later',
    { first: false, found: [false, false, false, true], answers: [false, false] },
    [doYou],
    1,
  ],
  ['wrongly says that they have paid', { first: false, found: [false, false, false, false], answers: [true] }, [doYou, failed], 0],
  ['gets no response to the check', { first: false, found: [], answers: [false, false] }, [noIdea, noIdea], 0],
  ['is asked before the check, and has paid', { first: true, found: [true], answers: [true] }, [doYou], 1],
  ['is asked before the check, but only once', { first: true, found: [false, false], answers: [false, false, false] }, [doYou], 0],
])('a user who %s', async (_, visit, said, times) => {
  expect(await visitPayer(visit)).toEqual({ said, times })
})

test('no question appears after the user has left the page during the check', async () => {
  await visitPayer({ first: false, found: [], answers: [] })
  setInFront(false)
  setInFront(true)
  // Once the page has closed, `checkPaid` turns a failed request into `false`, so the check ends
  // without an unknown result to ask about.
  await Promise.all([relaunch('pages/appHome/index'), vi.runAllTimersAsync()])
  expect(dialogs.questions).toEqual([])
})

test('the question waits while another page covers this one', async () => {
  await visitPayer({ first: false, found: [], answers: [] })
  // Answers every later check, as both the covered one and the one after `back` need it.
  isPaid.mockResolvedValue(false)
  setInFront(false)
  setInFront(true)
  await Promise.all([open('pages/protocol/index'), vi.runAllTimersAsync()])
  expect(dialogs.questions).toEqual([])
  await Promise.all([back(), vi.runAllTimersAsync()])
  expect(dialogs.questions[0]?.content).toBe(doYou)
})

// The visit uses up its three `false` answers. Then `false` lets the user pay again, `true`
// reports the late payment, and the last call returns true without a request because nothing is
// pending.
test('finds a late payment before the user pays again', async () => {
  await visitPayer({ first: false, found: [false, false, false], answers: [false] })
  isPaid.mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  expect([await payment.isOpen(), paid.mock.calls.length]).toEqual([true, 0])
  expect([await payment.isOpen(), paid.mock.calls.length]).toEqual([false, 1])
  expect(await payment.isOpen()).toBe(true)
})

test('prevents a second payment while the result of the first one is unknown', async () => {
  await visitPayer({ first: false, found: [], answers: [] })
  const isOpen = payment.isOpen()
  await vi.runAllTimersAsync()
  // Declining leaves the result undefined, and `isOpen` returns true only for a definite `false`.
  dialogs.questions[0]?.answer(false)
  expect(await isOpen).toBe(false)
})

test("doesn't open the payment app after the page has closed", async () => {
  await Promise.all([relaunch('pages/appHome/index'), vi.runAllTimersAsync()])
  // The next relaunch overwrites `payment`, so the closed page's instance has to be saved first.
  const earlier = payment
  await Promise.all([relaunch('pages/appHome/index'), vi.runAllTimersAsync()])
  launchPayment.mockClear()
  await earlier.openPayment('12', { payUrl: 'https://pay.example.com' }, { payChannel: 'ALIPAY', resultPage: '/' })
  expect(launchPayment).not.toHaveBeenCalled()
})
