// @vitest-environment node
import { expect, test } from 'vitest'
import { findUnanswered, loadAreas } from './areas'

/** No page calls these: comments, new posts, and an older kind of listing that takes offers within a price range. */
const unused = [
  'GET /api/v2/comments/firstList',
  'GET /api/v2/comments/secondList',
  'GET /api/v2/notes/comments/:notesId',
  'POST /api/v2/bidorder/postBid',
  'POST /api/v2/comments/add',
  'POST /api/v2/notes/add',
  'POST /api/v2/order/submitBidorder',
  'PUT /api/v2/bidorder/chgOnListing',
]

// Outside the test, because loading all areas can take longer than its timeout.
const broken = await loadAreas()
const unanswered = await findUnanswered()

test('every operation that a page calls has a handler', () => {
  expect(broken, 'areas that do not load').toEqual([])
  expect(unanswered).toEqual(unused)
})
