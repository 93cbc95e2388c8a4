/*
 * Checks how voucher rules and expiry dates are read for display, and how vouchers are selected.
 */
import { expect, test } from 'vitest'
import { expiryText, readVoucher, toggleTick } from './voucher'

const coupon = { couponId: 1, name: '', amount: 5000 }

// A minimum of 10000 becomes 100 yuan. Text that isn't JSON and a JSON null both fall back to the
// default text and 0.
test.each([
  [undefined, '暂无规则', 0],
  ['{"ruleText":"可叠加","min_order_amt":10000}', '可叠加', 100],
  ['满减', '暂无规则', 0],
  ['null', '暂无规则', 0],
])('readVoucher reads the rule %s', (rule, descs, minOrderAmtYuan) => {
  expect(readVoucher({ ...coupon, rule })).toMatchObject({ descs, minOrderAmtYuan })
})

test('a voucher without an expiry date, or with a date in the year 1, shows none', () => {
  const texts = ['2026-01-31 16:00:00', '0001-01-01 00:00:00', undefined].map((expireDate) => expiryText({ ...coupon, expireDate }))
  expect(texts).toEqual(['2026-01-31 16:00:00到期', '', ''])
})

test('toggleTick adds a voucher at the end, and removes a selected one', () => {
  const [had, other] = [
    { couponId: 1, amount: 5000 },
    { couponId: 2, amount: 100 },
  ]
  expect(toggleTick([had], other)).toEqual([had, other])
  // The copy is a different object, so removal has to go by `couponId`.
  expect(toggleTick([had, other], { ...coupon })).toEqual([other])
})
