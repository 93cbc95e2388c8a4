/*
 * Checks how the raw fields of a listing turn into its end time, its fitness as a favourite and
 * its review state.
 */
import { expect, test } from 'vitest'
import { readTime } from '@/utils/time'
import { canBeFavourite, isUnderReview, listingEnd } from './listedOffer'

const never = '0001-01-01 00:00:00'
const soon = '2026-12-24 08:00:00'

// Only the `never` date in `onSaleExpireTs` makes a listing untimed; `expirationAt` goes first for
// the seconds.
test.each([
  [
    { expirationAt: soon, onSaleExpireTs: never },
    { isTimed: false, seconds: readTime(soon) },
  ],
  [{ onSaleExpireTs: soon }, { isTimed: true, seconds: readTime(soon) }],
  [{}, { isTimed: true, seconds: 0 }],
])('%j ends %j', (listing, end) => expect(listingEnd(listing)).toEqual(end))

test('only unsold cards can become favourites', () => {
  // A missing status is no number and fails; 5 passes because it isn't among the sold states.
  expect([undefined, 0, 1, 2, 4, 5].filter((orderStatus) => canBeFavourite({ orderStatus }))).toEqual([0, 1, 5])
})

test('eBay listings are under review until they are live', () => {
  const listings = [
    { listFlag: 2, ebayItemOrderStatus: 0 },
    { listFlag: 3, ebayItemOrderStatus: 1 },
    { listFlag: 3 },
    { listFlag: 1, ebayItemOrderStatus: 0 },
  ]
  // The third listing is on eBay too, but without an eBay status it doesn't count as under review.
  expect(listings.map(isUnderReview)).toEqual([true, false, false, false])
})
