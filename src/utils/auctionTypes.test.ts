/*
 * Checks how a row's type becomes a name and how the configured text becomes a search list.
 */
import { expect, test } from 'vitest'
import { getAuctionTypeName, getSearchAuctionTypes } from './auctionTypes'
import { globalData } from './globalData'

// An absent field gives "ts", but null converts to 0 and so gives "nation".
test.each([
  [{}, 'ts'],
  [{ isDelayAuctionType: null }, 'nation'],
  [{ isDelayAuctionType: 1 }, 'delay'],
  [{ isDelayAuctionType: 3 }, 'nation'],
  [{ isDelayAuctionType: '10' }, 'ebay'],
  [{ isDelayAuctionType: 12 }, ''],
  [undefined, ''],
])('the auction row %o has type "%s"', (row, name) => expect(getAuctionTypeName(row)).toBe(name))

test('a search covers the configured types, or all of them', () => {
  // The blank last part and "a" drop out; the rest sort as numbers.
  globalData.isShowOtherAuctionType = '10, 0, a, 1 ,'
  expect(getSearchAuctionTypes()).toEqual([0, 1, 10])
  globalData.isShowOtherAuctionType = ''
  expect(getSearchAuctionTypes()).toEqual([0, 1, 10, 15, 16])
})
