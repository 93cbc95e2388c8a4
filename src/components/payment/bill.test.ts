/*
 * Checks which message `findChange` gives when a part of the bill differs from what the user saw.
 */
import { expect, test } from 'vitest'
import { findChange, type Bill } from './bill'

const seen: Bill = { due: 1200, fromBalance: 800, lines: [{ label: '服务费', amount: '￥1.00' }], deal: [1], to: { addressId: 1 } }

// The row with other cards also lowers `due` to 1: the trade is compared first, so its message
// wins over the one about the amount.
test.each<[string, Partial<Bill>, string | undefined]>([
  ['is unchanged', {}, undefined],
  ['costs more', { due: 1300 }, '应付金额已变为 ￥13.00'],
  ['takes more from the wallet', { fromBalance: 900 }, '余额抵扣已变为 ￥9.00'],
  ['has the same total with other fees', { lines: [{ label: '服务费', amount: '￥2.00' }] }, '费用明细有变化'],
  ['contains other cards', { deal: [2], due: 1 }, '对方修改了交易内容'],
  ['has another address', { to: { addressId: 2 } }, '收货地址有变化'],
])('a bill that %s', (_, change, told) => {
  expect(findChange(seen, { ...seen, ...change })).toBe(told)
})
