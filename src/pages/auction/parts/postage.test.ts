/*
 * Compares the complete shipping text for platform fees and for a merchant's own rules.
 */
import { expect, test } from 'vitest'
import { postageText } from './postage'

/**
 * These fees are in fen, so 2350 reads 23.50 yuan. The merchant fees below are already in yuan, so
 * 8 stays 8.
 */
const config = { min_no_ship_fee_order_amount: 50_000, ship_fee: '1200', air_ship_fee: 2350 }

test.each([
  [config, undefined, '运费陆运12元、空运23.50元，满500元包邮'],
  [{}, undefined, '运费见物流规则'],
  [config, [], '运费见物流规则'],
  [
    config,
    [
      { isDefault: true, shipFee: 8 },
      { provinces: '65', shipFee: 15 },
      { provinces: '54', isFreightCollect: true },
    ],
    '运费按地区8至15元或到付',
  ],
  [config, [{ isDefault: true, isFreightCollect: true }], '运费到付'],
])('postageText for %o, %o', (fees, rules, text) => {
  expect(postageText(fees, rules)).toBe(text)
})
