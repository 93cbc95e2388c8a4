// @vitest-environment node
import { expect, test } from 'vitest'
import { findUnanswered, loadAreas } from './areas'

/** Cards that take offers within a range, an older kind of listing: no page makes or shows one. */
const unused = ['POST /api/v2/bidorder/postBid', 'POST /api/v2/order/submitBidorder', 'PUT /api/v2/bidorder/chgOnListing']

// All areas are much to load: on a busy machine more than a test has time for.
const broken = await loadAreas()
const unanswered = await findUnanswered()

test('every operation that a page calls has an answer', () => {
  expect(broken, 'areas that do not load').toEqual([])
  expect(unanswered).toEqual(unused)
})
