import { expect, test } from 'vitest'
import { expiryText, readVoucher, toggleTick } from './voucher'

const coupon = { couponId: 1, name: '', amount: 5000 }

test.each([
  [undefined, '暂无规则', 0],
  ['{"ruleText":"可叠加","min_order_amt":10000}', '可叠加', 100],
  ['满减', '暂无规则', 0],
  ['null', '暂无规则', 0],
])('the rule %s', (rule, descs, minOrderAmtYuan) => {
  expect(readVoucher({ ...coupon, rule })).toMatchObject({ descs, minOrderAmtYuan })
})

test('a voucher without an expiry names none, also where its date is that of the year 1', () => {
  const texts = ['2026-01-31 16:00:00', '0001-01-01 00:00:00', undefined].map((expireDate) => expiryText({ ...coupon, expireDate }))
  expect(texts).toEqual(['2026-01-31 16:00:00到期', '', ''])
})

test('ticking keeps what the order had, and adds in the order of the taps', () => {
  const [had, other] = [
    { couponId: 1, amount: 5000 },
    { couponId: 2, amount: 100 },
  ]
  expect(toggleTick([had], other)).toEqual([had, other])
  expect(toggleTick([had, other], { ...coupon })).toEqual([other])
})
