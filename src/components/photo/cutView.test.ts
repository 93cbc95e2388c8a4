/*
 * Moves a 400 × 200 picture behind a 100 × 100 frame and checks which area of it is then cut.
 */
import { expect, test } from 'vitest'
import { areaOf, moveView } from './cutView'

const picture = { width: 400, height: 200 }
const frame = { width: 100, height: 100 }
const centre = { x: 0, y: 0 }
const start = { ...centre, zoom: 1 }

// At zoom 1 the scale is 0.5, so the frame shows 200 × 200 from left 100. Spreading by 2 at the
// corner gives scale 1 and x = 50 − 50 × 2 = −50, so left is 150 + 50 = 200.
test.each([
  ['as it lies at first, its middle', start, [100, 0, 200]],
  ['dragged too far, its edge', moveView(start, centre, { x: 900, y: 30 }, 1, picture, frame), [0, 0, 200]],
  ['spread in the middle, half of it', moveView(start, centre, centre, 2, picture, frame), [150, 50, 100]],
  ['spread at a corner, what lies there', moveView(start, { x: 50, y: 50 }, { x: 50, y: 50 }, 2, picture, frame), [200, 100, 100]],
  ['pinched, no less than fills the frame', moveView(start, centre, centre, 0.1, picture, frame), [100, 0, 200]],
])('of a picture %s is cut', (_, view, [left, top, side]) => {
  expect(areaOf(view, picture, frame)).toEqual({ left, top, width: side, height: side })
})
