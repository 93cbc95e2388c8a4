import { expect, test } from 'vitest'
import { cleanTopUpAmount, findAmountFault } from './topUpAmount'

test.each([
  ['12.5', '125'],
  ['05', '5'],
  ['0', '0'],
  ['00', ''],
  ['007', '7'],
  ['１a', ''],
])('%s becomes %s', (typed, amount) => {
  expect(cleanTopUpAmount(typed)).toBe(amount)
})

test.each([
  ['', '请输入充值金额'],
  ['9', '充值金额不能小于10'],
  ['10', ''],
])('an amount of "%s": "%s"', (amount, fault) => {
  expect(findAmountFault(amount)).toBe(fault)
})
