/*
 * Checks which response sets the price in `useFees`, and when a failed request costs the user the
 * chosen vouchers.
 */
import { expect, test, vi } from 'vitest'
import { orderApi } from '@/serve/order'
import { answer, fail, hold } from '@/test-answers'
import { useFees } from './useFees'

test('only the newest response counts, and a failure leaves no price', async () => {
  const requests = hold(orderApi.getOrderFeeDetail)
  const fees = useFees(() => orderApi.getOrderFeeDetail({ orderNo: '1' }))
  void fees.compute()
  void fees.compute()
  // Answers the second request first. The 100 of the older one comes last and is ignored, because
  // its id is no longer the newest.
  await requests.release({ payAmount: 200 }, 1)
  await requests.release({ payAmount: 100 })
  expect([fees.state, fees.detail?.payAmount]).toEqual(['known', 200])
  void fees.compute()
  expect(fees.state).toBe('reading')
  await requests.release(fail(500, '稍后再试'))
  expect([fees.state, fees.detail]).toEqual(['failed', undefined])
})

test.each([
  ['the cause of the failure: they are dropped', false, 'known', true],
  ['not the cause: they stay selected', true, 'failed', false],
] as const)('chosen vouchers were %s', async (_, isRefusedAnyway, state, isDropped) => {
  // With `couponIds` the request fails in both rows. Without them it succeeds only in the first,
  // which shows that the vouchers were the cause; in the second, the retry fails too and `drop`
  // isn't called.
  answer(orderApi.getOrderFeeDetail, ({ couponIds }) => (couponIds || isRefusedAnyway ? fail(500, '稍后再试') : { payAmount: 300 }))
  const drop = vi.fn()
  const ask = (withVouchers: boolean) => orderApi.getOrderFeeDetail({ orderNo: '1', ...(withVouchers && { couponIds: [1] }) })
  const fees = useFees(ask, { areChosen: () => true, drop })
  await fees.compute()
  expect([fees.state, drop.mock.calls.length > 0]).toEqual([state, isDropped])
})
