/*
 * Replays key sequences on a starting amount, with "<" as the erase key, and compares the final
 * amount.
 */
import { expect, test } from 'vitest'
import { eraseKey, pressKey, type BidAmount } from './bidAmount'

test.each<[start: BidAmount, keys: string, amount: BidAmount]>([
  [0, '.', '0.'],
  [0, '00', '0'],
  [0, '05', '5'],
  [0, '120.50', '120.50'],
  [0, '1.2.34', '1.23'],
  [0, '1234567.899', '1234567.89'],
  [0, '12345678901', '1234567890'],
  [1234567, '8', 1234567],
  [120, '5', '1205'],
  [0, '5<', 0],
  [120, '<', '12'],
])('from %s the keys %s give %s', (start, keys, amount) => {
  // `toBe` also tells numbers from strings: a refused key leaves 1234567 a number, and erasing the
  // only digit of "5" gives the number 0.
  expect([...keys].reduce<BidAmount>((typed, key) => (key === '<' ? eraseKey(typed) : pressKey(typed, key)), start)).toBe(amount)
})
