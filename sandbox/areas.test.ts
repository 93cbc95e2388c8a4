// @vitest-environment node
import { expect, test } from 'vitest'
import { findUnanswered, loadAreas } from './areas'

/** Areas that the sandbox does not play yet. An entry leaves when its area is built. */
const later: Record<string, RegExp> = {
  'offers and quotations': /bidorder|searchOfferItem|submitBidorder/i,
  'orders and their payment': /\/v2\/order\/|searchOrder|impressconfig/,
}

// All areas are much to load: on a busy machine more than a test has time for.
const broken = await loadAreas()
const unanswered = await findUnanswered()

test('every operation of a built area has an answer', () => {
  expect(broken, 'areas that do not load').toEqual([])
  expect(unanswered.filter((operation) => !Object.values(later).some((area) => area.test(operation)))).toEqual([])
  const built = Object.keys(later).filter((name) => !unanswered.some((operation) => later[name]?.test(operation)))
  expect(built, 'areas to take off the list').toEqual([])
})
