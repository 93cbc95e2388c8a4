import { expect, test } from 'vitest'
import { readAmount } from './readAmount'

test.each([
  ['12.349', 2, '12.34'],
  ['12.', 2, '12.'],
  ['.5', 2, '0.5'],
  ['12。5', 2, '12.5'],
  ['05', 2, '5'],
  ['00', 2, '0'],
  ['￥1,286,400.00 ', 2, '1286400.00'],
  ['', 2, ''],
  ['-5', 2, 'before'],
  ['1e3', 2, 'before'],
  ['1.2.3', 2, 'before'],
])('"%s" with %i decimals reads "%s"', (typed, decimals, amount) => {
  expect(readAmount(typed, 'before', decimals)).toBe(amount)
})
