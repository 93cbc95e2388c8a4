/*
 * Checks the choices made when paying: the delivery type for payer and speed, free shipping, and
 * superfluous vouchers. The tables use plain numbers, so a renumbered `DeliveryType` fails here.
 */
import { expect, test } from 'vitest'
import { DeliveryType } from '@/serve/order'
import { deliveryCode, isShippedFree, paidDelivery, startChoice, type Payer, type Speed } from './deliveryChoice'
import { hasSurplus } from './vouchers'

test.each<[Payer, Speed, DeliveryType]>([
  ['sender', 'land', 3],
  ['sender', 'air', 6],
  ['receiver', 'land', 5],
  ['receiver', 'air', 7],
  ['free', 'land', 6],
  ['stored', 'air', 4],
])('paid by %s, sent by %s: delivery type %i', (payer, speed, code) => {
  expect(deliveryCode({ payer, speed })).toBe(code)
})

test('the initial choice sends by land when shipping costs something, otherwise by air', () => {
  expect([paidDelivery(startChoice, { shipFee: 1200 }), paidDelivery(startChoice, { shipFee: 0 })]).toEqual([3, 6])
})

// Reaching the threshold exactly is enough. A single warehouse's own threshold beats the
// configured one: 6000 is below 9000, although it exceeds 100. With two warehouses the configured
// 100 decides.
test.each([
  ['no threshold', 6000, {}, undefined, true],
  ['the configured threshold', 6000, {}, '6000', true],
  ['a total below the threshold', 5999, {}, 6000, false],
  ['a threshold of the only warehouse', 6000, { shipFeeDetail: [{ shipFeeFen: 1, feeShipMinTotalCost: 9000 }] }, 100, false],
  ['two warehouses', 6000, { shipFeeDetail: [{ shipFeeFen: 1, feeShipMinTotalCost: 9000 }, { shipFeeFen: 1 }] }, 100, true],
  ['a negative threshold', 6000, {}, -1, false],
])('free shipping with %s', (_, total, fees, configured, isFree) => {
  expect(isShippedFree(total, fees, configured)).toBe(isFree)
})

const vouchers = (...yuan: number[]) => yuan.map((value, couponId) => ({ couponId, amount: value * 100 }))

// Overpaying alone is no surplus: one voucher of 100 yuan may cover 25. With 30 and 20, the 30
// alone would do.
test.each([
  [vouchers(50, 30, 20), 6000, true],
  [vouchers(50, 10), 6000, false],
  [vouchers(30, 20), 2500, true],
  [vouchers(100), 2500, false],
])('vouchers %o for %i fen', (chosen, payable, isTooMuch) => {
  expect(hasSurplus(chosen, payable)).toBe(isTooMuch)
})
