/*
 * Submits the same top-up repeatedly on a blank page and counts the requests that reach
 * `rechargeSubmit`. The page is relaunched before each test, so `topUp` starts without a pending
 * payment.
 */
import { createApp } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import PageHost from '@/platform/pages/PageHost.vue'
import { relaunch } from '@/platform/pages/stack'
import { startPages } from '@/platform/pages/start'
import { walletApi } from '@/serve/wallet'
import { answer, noReply } from '@/test-answers'
import { useTopUp } from './useTopUp'

vi.mock('@/services/payment', () => ({ launchPayment: async () => true }))

let topUp: ReturnType<typeof useTopUp>
const Page = {
  setup() {
    topUp = useTopUp({ resultPage: () => '/' })
    return () => undefined
  },
}
void startPages(() => Promise.resolve(Page))
createApp(PageHost).mount(document.body.appendChild(document.createElement('div')))

beforeEach(async () => {
  vi.useFakeTimers()
  await Promise.all([relaunch('pages/appHome/index'), vi.runAllTimersAsync()])
})
afterEach(() => vi.useRealTimers())

test('a top-up without a response is repeated only after the user has confirmed it', async () => {
  const sent = answer(walletApi.rechargeSubmit, noReply)
  await topUp.submit('100', 'ALIPAY')
  // -1 matches neither action, so nothing is sent and the count stays at 1. 1 is the index of the
  // action that tops up anyway, so the count becomes 2.
  for (const [choice, times] of [
    [-1, 1],
    [1, 2],
  ] as const) {
    const again = topUp.submit('100', 'ALIPAY')
    await vi.runAllTimersAsync()
    dialogs.choice?.answer(choice)
    await again
    expect(sent).toHaveLength(times)
  }
})

test('prevents another top-up while the result of the last one is unknown', async () => {
  // With a payment URL, the first top-up leaves order 12 pending. The second stops at `isOpen`,
  // since declining the question leaves the result unknown.
  const sent = answer(walletApi.rechargeSubmit, { orderNo: '12', buyerPayUrl: 'https://pay.example.com' })
  await topUp.submit('100', 'ALIPAY')
  const again = topUp.submit('100', 'ALIPAY')
  await vi.runAllTimersAsync()
  dialogs.questions[0]?.answer(false)
  await again
  expect(sent).toHaveLength(1)
})
