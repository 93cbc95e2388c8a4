import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { sayStake } from './fees'

test('whoever sells is told what is left once the fee is taken off', () => {
  setActivePinia(createPinia())
  expect(sayStake({ amount: 100, isOwner: true })).toEqual({ amount: '￥100.00', content: '预估结算金额 ￥98.00' })
})
