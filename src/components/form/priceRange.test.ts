/*
 * Checks how two price texts are put in order, and which message a faulty pair yields. An empty
 * text means no limit.
 */
import { expect, test } from 'vitest'
import { findRangeFault, orderRange } from './priceRange'

test.each([
  [
    ['300', '100'],
    ['100', '300'],
  ],
  [
    ['', '800'],
    ['', '800'],
  ],
  [
    ['9', '10'],
    ['9', '10'],
  ],
])('the price range %j becomes %j', ([lowest = '', highest = ''], expected) => {
  // 9 and 10 stay in place because they are compared as numbers; as text, "9" would sort after
  // "10".
  expect(orderRange(lowest, highest)).toEqual(expected)
})

test.each([
  ['some', '', '', '请输入价格'],
  ['some', '', '50', ''],
  ['some', 'NaN', '50', '请输入正确的金额'],
  ['rising', '100', '100', '请设置正确的价格区间'],
  ['rising', '200', '100', '请设置正确的价格区间'],
  ['rising', '80', '', ''],
  ['rising', '80', '100', ''],
] as const)('the rule "%s" for %j to %j', (needs, lowest, highest, fault) => {
  expect(findRangeFault(needs, lowest, highest)).toBe(fault)
})
