/*
 * Checks the crop arithmetic with a 4000 × 3000 photo against the card and portrait frames.
 */
import { expect, test } from 'vitest'
import { cardCut, keepInFrame, portraitCut, scaleOf, rotate, wholeView, zoomAt } from './cropView'

const wide = { width: 4000, height: 3000 }

test("a photo fills the frame in either orientation, and can't be dragged out of it", () => {
  expect(scaleOf(wide, wholeView, cardCut) * wide.height).toBeCloseTo(cardCut.height)
  // Turned, the photo is 3000 × 4000, so the scale is max(900/3000, 1300/4000) = 0.325 and its
  // 4000 side becomes 1300.
  expect(scaleOf(wide, rotate(wholeView), cardCut) * wide.width).toBeCloseTo(cardCut.height)
  const dragged = keepInFrame({ ...wholeView, x: 9999, y: 50 }, wide, cardCut)
  expect(dragged.x).toBeCloseTo(((4000 / 3000) * cardCut.height - cardCut.width) / 2)
  expect(dragged.y).toBeCloseTo(0)
})

test('a card can be zoomed out to half size, and then stays inside the frame', () => {
  const small = keepInFrame({ ...wholeView, zoom: 0.1, y: 9999 }, wide, cardCut)
  // At zoom 0.5 the photo is 650 high in a frame of 1300, which leaves (1300 − 650) / 2 = 325 to
  // move.
  expect(small).toMatchObject({ zoom: 0.5, y: cardCut.height / 4 })
  expect(keepInFrame({ ...wholeView, zoom: 0.1 }, wide, portraitCut).zoom, 'a portrait always fills its frame').toBe(1)
})

test('zooming keeps the point between two fingers in place', () => {
  const point = { x: 100, y: -200 }
  const near = zoomAt(wholeView, 2, point, cardCut)
  // The offset from the point doubles: 100 − (100 − 0) × 2 = −100.
  expect(near).toEqual({ ...wholeView, zoom: 2, x: -100, y: 200 })
  expect(zoomAt(near, 0.5, point, cardCut)).toEqual(wholeView)
  expect(zoomAt(wholeView, 100, { x: 0, y: 0 }, cardCut).zoom).toBe(6)
})
