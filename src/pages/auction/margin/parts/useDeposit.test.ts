/*
 * Runs the deposit payment against prepared API answers, covering double taps, lost responses and
 * a deposit that changed after it was shown. The `pay` helper goes through the usual order: read
 * the balance, reach the state 'pay', then tap twice. `paid` is a spy, so the tests can count how
 * often success was reported.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { auctionApi, type AuctionDetail } from '@/serve/auction'
import { answer, noReply, type Answer } from '@/test-answers'
import { useDeposit } from './useDeposit'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

/**
 * `reply` answers the payment itself, and `detail` answers lookups of the auction after the first
 * one.
 */
async function pay(reply?: Answer<unknown>, detail?: Answer<AuctionDetail>) {
  const paid = vi.fn()
  const deposit = useDeposit({ auctionItemId: 5, minMargin: 50 }, paid)
  answer(auctionApi.getMarginBalance, { marginBalance: 5000 })
  await deposit.read()
  expect(deposit.state.value).toBe('pay')
  const payments = answer(auctionApi.payMargin, reply)
  const details = [{ minMargin: 50, isNeedPayMargin: 1 }, detail]
  // The first lookup happens before paying and must still show 50 yuan due, or nothing would be
  // sent. Later lookups get `detail`, which stands for the record after the payment.
  answer(auctionApi.getAuctionDetail, () => (details.length > 1 ? details.shift() : detail))
  void deposit.pay()
  void deposit.pay()
  // Neither tap is awaited, so that the second starts while the first is running. Fake timers
  // advance only here, which lets both finish.
  await vi.runAllTimersAsync()
  expect(payments).toEqual([{ auctionItemId: 5 }])
  return { deposit, paid }
}

test('a double tap pays once, and a balance one fen short needs a top-up', async () => {
  const { deposit, paid } = await pay()
  expect(paid).toHaveBeenCalledOnce()
  // The deposit of 50 yuan is 5000 fen: a balance of 5000 is just enough, and 4999 is not.
  answer(auctionApi.getMarginBalance, { marginBalance: 4999 })
  await deposit.read()
  expect(deposit.state.value).toBe('topUp')
})

// After a lost response the auction's record decides: 0 counts as paid, 1 as not paid, and without
// a record the state stays 'unknown'.
test.each([
  ['was made', { isNeedPayMargin: 0 }, 1, 'pay'],
  ['did not arrive', { isNeedPayMargin: 1 }, 0, 'pay'],
  ['cannot be looked up', undefined, 0, 'unknown'],
])('the state after a lost response, when the payment %s', async (_, detail, times, state) => {
  const { deposit, paid } = await pay(noReply, detail)
  expect(paid).toHaveBeenCalledTimes(times)
  expect(deposit.state.value).toBe(state)
})

test('after a response without a balance, the user can load it again', async () => {
  const deposit = useDeposit({ auctionItemId: 5, minMargin: 50 }, () => undefined)
  answer(auctionApi.getMarginBalance)
  await deposit.read()
  expect(deposit.state.value).toBe('unread')
})

// Raised from 50 to 60 yuan, the bill becomes 6000 fen and waits for another tap. If already paid,
// the bill stays at 5000 fen and `paid` is called without a payment.
test.each([
  ['raised', { minMargin: 60, isNeedPayMargin: 1 }, 6000, 0],
  ['paid from the other phone', { minMargin: 50, isNeedPayMargin: 0 }, 5000, 1],
])('a deposit that was %s since it was shown is not paid', async (_, detail, due, times) => {
  const paid = vi.fn()
  const deposit = useDeposit({ auctionItemId: 5, minMargin: 50 }, paid)
  answer(auctionApi.getAuctionDetail, detail)
  const payments = answer(auctionApi.payMargin)
  await deposit.pay()
  expect([payments.length, deposit.bill.value?.due, paid.mock.calls.length]).toEqual([0, due, times])
})
