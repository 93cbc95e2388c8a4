/*
 * Withdraws 100 yuan from the auction deposit, once with the response lost and once with a reply,
 * and checks the question shown, the code field and the calls of `done`.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { auctionApi } from '@/serve/auction'
import { walletApi } from '@/serve/wallet'
import { answer, noReply } from '@/test-answers'
import { WithdrawType } from './payout'
import { useWithdrawal } from './useWithdrawal'

// Hands the loader back as it is, so it runs only when called.
vi.mock('@/components/page/useAutoRefresh', () => ({ useAutoRefresh: (look: unknown) => look }))
// Reports the accounts as read, which lets `submit` get past that check.
vi.mock('./usePayoutAccounts', () => ({ usePayoutAccounts: () => async () => true }))

beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
})
afterEach(() => vi.useRealTimers())

test.each([
  ["an earlier withdrawal of the same amount doesn't count as the lost one", noReply, '没有查到这次提现', '123456', 0],
  ['the used SMS code is cleared', undefined, undefined, '', 1],
])('a withdrawal: %s', async (_, reply, told, code, times) => {
  answer(auctionApi.getMarginBalance, { marginBalance: 50_000 })
  // Listed both before and after sending. Its -10,000 fen match the 100 yuan, but its key is
  // already known, so it isn't taken for the new withdrawal.
  answer(walletApi.withdrawHistory, [{ type: 16, date: '2026-01-10 12:00:00', AddAuctionMarginBalance: -10_000 }])
  answer(walletApi.marginWithdraw, reply)
  const done = vi.fn()
  const form = useWithdrawal('auction', WithdrawType.bank, done)
  form.yuan.value = '100'
  form.smsCode.value = '123456'
  void form.submit()
  await vi.runAllTimersAsync()
  expect([dialogs.questions[0]?.title, form.smsCode.value, done.mock.calls.length]).toEqual([told, code, times])
  dialogs.questions[0]?.answer(true)
})
