// @vitest-environment node
import { expect, test } from 'vitest'
import { findUnanswered, loadAreas } from './areas'

// All areas are much to load: on a busy machine more than a test has time for.
const broken = await loadAreas()
const unanswered = await findUnanswered()

test('every operation has an answer', () => {
  expect(broken, 'areas that do not load').toEqual([])
  expect(unanswered).toEqual([])
})
