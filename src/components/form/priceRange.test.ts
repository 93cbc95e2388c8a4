import { expect, test } from 'vitest'
import { findRangeFault, orderRange } from './priceRange'

test.each([
  [['300', '100'], ['100', '300']],
  [['99.9', ''], ['99', '']],
  [['', '800'], ['', '800']],
  [['9', '10'], ['9', '10']],
  [['10.5', '10.2'], ['10', '10']],
  [['x', ' 5 '], ['', '5']],
])('%j becomes %j', ([lowest = '', highest = ''], expected) => {
  expect(orderRange(lowest, highest)).toEqual(expected)
})

test('where cents count, they stay', () => {
  expect(orderRange('12.5', '0.299', true)).toEqual(['0.29', '12.5'])
})

test.each([
  ['some', '', '', '请输入价格'],
  ['some', '', '50', ''],
  ['rising', '100', '100', '请设置正确的价格区间'],
  ['rising', '200', '100', '请设置正确的价格区间'],
  ['rising', '80', '', ''],
  ['rising', '80', '100', ''],
] as const)('a range that needs %s: %j to %j', (needs, lowest, highest, fault) => {
  expect(findRangeFault(needs, lowest, highest)).toBe(fault)
})
