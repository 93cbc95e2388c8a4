/*
 * Checks the shipping fee rules at their edges: the total from which shipping is free, the code
 * for each combination of payer and speed, incomplete rates, and a balance below or above the fee.
 */
import { expect, test } from 'vitest'
import { describeChosen } from '@/components/warehouse/wareCards'
import type { WareCard } from '@/serve/order'
import { planParcel, readRates, splitFee, transportOf, type TransportChoice } from './postage'

const configured = { min_no_ship_fee_order_amount: 30_000, ship_fee: '1800', air_ship_fee: 2800 }
const rates = { free: 30_000, land: 1800, air: 2800 }

// The first three prices add up to exactly 300.00 yuan, the threshold itself, while 299.99 yuan is
// 29,999 fen and just misses it.
test.each<[number[], TransportChoice['payer'], TransportChoice['speed'], number, number]>([
  [[136.64, 108.71, 54.65], 'sender', 'air', 0, 0],
  [[299.99], 'sender', 'land', 2, 1800],
  [[299.99], 'sender', 'air', 3, 2800],
  [[299.99], 'receiver', 'land', 0, 0],
  [[299.99], 'receiver', 'air', 1, 0],
])('a parcel with cards of %j yuan, paid by the %s, by %s, has code %i and costs %i fen', (prices, payer, speed, code, fee) => {
  const total = describeChosen(prices.map((price) => ({ price }) as WareCard)).prices
  expect(planParcel(total, rates, { payer, speed })).toEqual({ code, fee })
  // Code 0 means both free shipping and receiver by land, so only a parcel below the threshold can
  // be mapped back to its choice.
  if (total < 300) expect(transportOf(code)).toEqual({ payer, speed })
})

test('readRates returns undefined unless the threshold and both fees are known', () => {
  expect(readRates(configured)).toEqual(rates)
  // `Number('')` is 0, so an empty setting would otherwise pass for a rate of zero.
  for (const name of Object.keys(configured)) expect(readRates({ ...configured, [name]: '' })).toBeUndefined()
})

test.each([
  [1800, 1000, 1000, 800],
  [1800, 5000, 1800, 0],
])('a fee of %i fen with a balance of %i takes %i from the balance and leaves %i to pay', (fee, balance, fromBalance, due) => {
  expect(splitFee(fee, balance)).toEqual({ fromBalance, due })
})
