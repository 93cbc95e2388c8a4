import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { http, type RequestOptions } from '@/utils/request'
import { useDeposit } from './useDeposit'

vi.mock('@/utils/request', () => ({ http: vi.fn() }))
beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

/** What the backend answers by the end of the address; a missing answer is a request without a reply. */
function answer(answers: Record<string, object>) {
  vi.mocked(http).mockImplementation(async ({ url }: RequestOptions) => {
    const data = answers[url.replace(/.*\//, '')]
    return data && { resultCode: 200, message: '', data: data as never }
  })
}

async function pay(answers: Record<string, object>) {
  const paid = vi.fn()
  const deposit = useDeposit({ auctionItemId: 5, minMargin: 50 }, paid)
  answer({ marginBalance: { marginBalance: 5000 } })
  await deposit.readBalance()
  expect(deposit.state.value).toBe('pay')
  answer(answers)
  const payment = deposit.pay()
  void deposit.pay()
  await vi.runAllTimersAsync()
  await payment
  return { deposit, paid }
}

test('one tap too many pays once, and a balance one fen short asks for more', async () => {
  const { deposit, paid } = await pay({ payMargin: {} })
  expect(paid).toHaveBeenCalledOnce()
  answer({ marginBalance: { marginBalance: 4999 } })
  await deposit.readBalance()
  expect(deposit.state.value).toBe('topUp')
})

test.each([
  ['was made', { detail: { isNeedPayMargin: 0 } }, 1, 'unknown'],
  ['did not arrive', { detail: { isNeedPayMargin: 1 } }, 0, 'pay'],
  ['cannot be looked up', {}, 0, 'unknown'],
])('after a payment without a reply, one that %s', async (_, answers, times, state) => {
  const { deposit, paid } = await pay(answers)
  expect(paid).toHaveBeenCalledTimes(times)
  expect(deposit.state.value).toBe(state)
})
