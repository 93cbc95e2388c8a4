/*
 * Lists typed texts with the amounts they are read as, and then the lighter clean-up that runs
 * during typing. Rows without rules use two decimals and the sign ￥.
 */
import { expect, test } from 'vitest'
import { dropExtraDecimals, readAmount, type AmountRules } from './readAmount'

test.each<[typed: string, amount: string | undefined, rules?: AmountRules]>([
  ['', ''],
  ['.', ''],
  ['500', '500'],
  ['12.50', '12.50'],
  ['12.', '12'],
  ['.5', '0.5'],
  ['007', '7'],
  // Thousands separators and decimals
  ['12,50', '12.50'],
  ['1,250', '1250'],
  ['1,250.00', '1250.00'],
  ['1.250,00', '1250.00'],
  ['1.250', '1.25'],
  ['1,286,400', '1286400'],
  ['1 250', '1250'],
  ['1\u00a0250,5', '1250.5'],
  ['0,500', '0.50'],
  ['1250,5', '1250.5'],
  // Currency signs and full-width characters
  ['￥500', '500'],
  [' ¥ 1,250.00 ', '1250.00'],
  ['500元', '500'],
  ['１２．５０', '12.50'],
  ['￥１，２５０', '1250'],
  ['12。5', '12.5'],
  ['$12', '12', { sign: '$' }],
  // Surplus decimals are dropped
  ['12.349', '12.34'],
  ['0.005', '0.00'],
  ['99.9', '99', { decimals: 0 }],
  ['0.005', '0.005', { decimals: 8 }],
  // Invalid amounts
  ...['-5', '－5', '+5', '1e3', '0x10', 'Infinity', '面议', '1.2.3', '1,250,0', '1,25,000', '1 25', '12 . 5', '5/6', '$500', '²'].map(
    (typed): [string, undefined] => [typed, undefined],
  ),
  ['￥12', undefined, { sign: '$' }],
])('"%s" is read as "%s"', (typed, amount, rules) => {
  // "1.250" is digits around a single dot, so it is a plain decimal, 1.25. "1.250,00" has a
  // second, different separator, so its dot separates thousands and the result is 1250.00.
  expect(readAmount(typed, rules)).toBe(amount)
})

test.each([
  ['12.345', '12.34'],
  ['12.3', '12.3'],
  ['12,345', '12,345'],
  ['1.250,00', '1.250,00'],
])('while typing, "%s" becomes "%s"', (typed, text) => {
  // In "1.250,00" a comma follows the digits after the dot, so they may be thousands and nothing
  // is cut.
  expect(dropExtraDecimals(typed)).toBe(text)
})
