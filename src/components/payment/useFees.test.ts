import { expect, test } from 'vitest'
import { orderApi } from '@/serve/order'
import { fail, hold } from '@/test-answers'
import { useFees } from './useFees'

test('only the price of the newest choice counts, and a failure leaves none', async () => {
  const requests = hold(orderApi.getOrderFeeDetail)
  const fees = useFees(() => orderApi.getOrderFeeDetail({ orderNo: '1' }))
  void fees.compute()
  void fees.compute()
  await requests.release({ payAmount: 200 }, 1)
  await requests.release({ payAmount: 100 })
  expect([fees.state, fees.detail?.payAmount]).toEqual(['known', 200])
  void fees.compute()
  expect(fees.state).toBe('reading')
  await requests.release(fail(500, '稍后再试'))
  expect([fees.state, fees.detail]).toEqual(['failed', undefined])
})
