/*
 * Pins down when a pushed price takes the lead from the user, and when a wrong clock matters.
 */
import { expect, test } from 'vitest'
import type { AuctionDetail } from '@/serve/auction'
import { isClockErrorRelevant, applyPrice } from './priceChange'

test.each([
  [{ isMeWinner: false, lastBidPrice: '100' }, false],
  [{ lastBidPrice: '100' }, false],
  [{ currentPrice: 200 }, true],
])('after the price %j the leading user still leads: %s', (price, leads) => {
  expect(applyPrice({ isMeWinner: true } as AuctionDetail, price).isMeWinner).toBe(leads)
})

test('a wrong clock matters from the last hour until both clocks have passed the end', () => {
  const matters = (phone: number, server: number) => isClockErrorRelevant({ auctionEnd: 10_000 }, [phone * 1000, server * 1000])
  // The last hour starts at 6400: a latest clock of 6300 is too early, 6500 is enough. At 10 000
  // the earlier clock has reached the end too.
  expect([matters(6000, 6300), matters(6300, 6500), matters(9990, 10_050), matters(10_050, 9990), matters(10_000, 10_050)]).toEqual([
    false,
    true,
    true,
    true,
    false,
  ])
})
