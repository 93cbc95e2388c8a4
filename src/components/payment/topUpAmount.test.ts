/*
 * Checks the messages for empty, invalid and too small amounts, and that 10 passes.
 */
import { expect, test } from 'vitest'
import { findAmountFault } from './topUpAmount'

test.each([
  ['', '请输入充值金额'],
  ['NaN', '请输入正确的金额'],
  ['9', '充值金额不能小于10'],
  ['10', ''],
])('an amount of "%s": "%s"', (amount, fault) => {
  expect(findAmountFault(amount)).toBe(fault)
})
