/*
 * Checks that `readTrade` accepts a record, JSON text or encoded JSON text and fills in each field
 * of the sale, and that input without a record gives undefined.
 */
import { expect, test } from 'vitest'
import { readTrade } from './shownTrade'

/**
 * The result for a record without usable fields; each case below lists only what differs from it.
 */
const empty = { id: '', originalTitle: '', image: '', platform: '', bids: 0, price: 0, type: 1, sold_date: '', isAuction: false }

// A known `auctionEnd` outweighs the flag: with 1, long past, `isAuction: 1` still gives false.
// The unlisted `owner` must vanish, and the price 'free' becomes 0.
test.each([
  [
    'a row',
    {
      id: 'ts1',
      originalTitle: '100% <em>新秀</em>',
      imageUrl: 'a.jpg',
      price: '12.50',
      type: 0,
      soldDate: '2026-01-02 10:00:00',
      owner: 5,
    },
    { id: 'ts1', originalTitle: '100% 新秀', image: 'a.jpg', price: 12.5, type: 0, sold_date: '2026-01-02 10:00:00' },
  ],
  ['text that holds a bare percent sign', '{"originalTitle":"50% off"}', { originalTitle: '50% off' }],
  ['encoded text', encodeURIComponent('{"originalTitle":"签字","bids":3}'), { originalTitle: '签字', bids: 3 }],
  ['an auction of this platform that still runs', { currBidIndex: 2, isAuction: 1, price: 9 }, { bids: 2, isAuction: true, price: 9 }],
  ['an auction of which only the end is known', { auctionEnd: 4_000_000_000 }, { isAuction: true }],
  ['an auction that has ended', { auctionEnd: 1, isAuction: 1 }, {}],
  ['a record with wrong types', { originalTitle: 7, price: 'free', bids: [] }, { originalTitle: '7' }],
])('%s is read field by field', (_, data, expected) => expect(readTrade(data)).toEqual({ ...empty, ...expected }))

test.each(['no record', 5, undefined, 'null'])('%j is no sale', (data) => expect(readTrade(data)).toBeUndefined())
