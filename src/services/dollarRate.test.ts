/*
 * Runs `loadDollarRate` through failures and unusable answers, reading `dollarRate` after each.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { walletApi } from '@/serve/wallet'
import { useUserStore } from '@/store/user'
import { answer, noReply } from '@/test-answers'
import { dollarRate, loadDollarRate } from './dollarRate'

test('uses the configured rate until the current rate is loaded, and keeps the current rate after failures', async () => {
  setActivePinia(createPinia())
  // An empty record gives NaN, which fails `rate > 0` just as 0 does, so 7.1 stays.
  const replies = [noReply, { usdCnyRate: 7.1 }, {}, { usdCnyRate: 0 }]
  const rates: number[] = []
  for (const reply of replies) {
    answer(walletApi.getExchangeRate, reply)
    await loadDollarRate()
    rates.push(dollarRate())
  }
  expect(rates).toEqual([7.25, 7.1, 7.1, 7.1])
  // With both rates at 0, the fallback is 0.
  useUserStore().$patch({ exchangeRateLive: 0, exchangeRate: 0 })
  expect(dollarRate()).toBe(0)
})
