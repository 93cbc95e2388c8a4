/*
 * Tests how a change reported by an auction's page is merged into its list row, and when a row
 * counts as over. The clock is fixed at `now`, which is in seconds like `auctionEnd`, while
 * `readAt` and `Date.now` use milliseconds. `applyChange` modifies the row in place, so later
 * steps of a test build on earlier ones.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { getUsdPrice } from '@/utils/money'
import { applyChange, isKnownToBeOver, type ListedAuction } from './listedAuction'

const now = 1_800_000_000
beforeEach(() => void vi.spyOn(Date, 'now').mockReturnValue(now * 1000))

const createRow = (fields: Partial<ListedAuction> = {}): ListedAuction => ({
  auctionItemId: 1,
  cabinetId: 2,
  title: '',
  imgs: '',
  price: 50,
  currBidIndex: 3,
  lastBidPrice: '40',
  auctionEnd: now + 60,
  ...fields,
})

test('a change on the auction page updates the row: zeros are ignored, a lost lead is not', () => {
  const row = createRow({ isMeWinner: true, bidAddCnt: 2 })
  applyChange(row, { price: 0, currBidIndex: 0, bidAddCnt: 0, isMeWinner: false, lastBidPrice: '' })
  // Only `isMeWinner` differs: price 50, bid index 3, bid count 2 and last bid "40" survive the
  // zeros and the empty string.
  expect(row).toEqual(createRow({ isMeWinner: false, bidAddCnt: 2 }))
  const change = {
    price: 60,
    isMeWinner: true,
    lastBidPrice: 70,
    currBidIndex: 4,
    bidAddCnt: 3,
    auctionEnd: now + 90,
    orderStatus: 0,
    readAt: 5,
  }
  // `orderStatus` 0 must arrive, unlike a price of 0, because it is compared with undefined rather
  // than tested for being truthy.
  applyChange(row, change)
  expect(row).toMatchObject(change)
})

// An unchanged 725 keeps the 100 dollars. At 800 the stored dollars are dropped and the rate gives
// 800 / 7.25 = 110.34. At 900 the change brings its own 125, which wins.
test('a new price in yuan discards the old price in dollars', () => {
  const row = createRow({ price: 725, usdPrice: 100, usdRate: 7.25 })
  applyChange(row, { price: 725 })
  expect(getUsdPrice(row)).toBe(100)
  applyChange(row, { price: 800 })
  expect(getUsdPrice(row)).toBe(110.34)
  applyChange(row, { price: 900, usdPrice: 125 })
  expect(getUsdPrice(row)).toBe(125)
})

test.each([
  ['an ordinary auction', {}, true, true],
  ['an auction that may have been extended', { isDelayAuctionType: 1 }, false, true],
  ['an auction of an outside house', { isDelayAuctionType: 10 }, false, false],
])('%s shows "已结束" only when its end is certain', (_, fields, atOnce, afterItsPage) => {
  const row = createRow({ ...fields, auctionEnd: now - 5 })
  expect(isKnownToBeOver(row, true)).toBe(atOnce)
  // `readAt` equals the mocked time, 5 seconds after the end. That settles the delay auction, but
  // not the one of an outside house, which needs `isOutsideList`.
  applyChange(row, { auctionEnd: now - 5, readAt: now * 1000 })
  expect(isKnownToBeOver(row, true)).toBe(afterItsPage)
})
