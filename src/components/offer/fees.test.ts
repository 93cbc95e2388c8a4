/*
 * Checks the text that tells an owner what remains of a price after the fee, in yuan and in
 * dollars.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { useUserStore } from '@/store/user'
import { priceQuestion } from './fees'

test('the owner sees what remains after the fee, a part of which eBay takes in yuan', () => {
  // `feesOf` reads the user store, which needs an active Pinia outside a component.
  setActivePinia(createPinia())
  useUserStore().setExchangeRateLive(7.2)
  expect(priceQuestion({ amount: 100, isOwner: true })).toEqual({ amount: '￥100.00', content: '预估结算金额 ￥98.00' })
  expect(priceQuestion({ amount: 40, isOwner: true, isEbay: true }).content).toBe('预估结算金额 $32.38')
})
