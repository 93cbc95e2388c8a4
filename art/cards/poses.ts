import type { Sport } from './athletes'
import type { Point } from './numbers'

/**
 * The angles of the limb's upper and lower half in degrees: 0 points down, 90 forward (right), 180 up.
 * Or the position of the hand, and the direction in which the elbow bends.
 */
export type Limb = readonly [upper: number, lower: number] | { hand: Point; bend: 1 | -1 }

export interface Pose {
  /** How far the body leans forward, in degrees. */
  lean: number
  /** How far the head leans forward relative to the body, in degrees. */
  nod?: number
  /** Far limbs are drawn behind the body. */
  farArm: Limb
  nearArm: Limb
  farLeg: readonly [number, number]
  nearLeg: readonly [number, number]
  prop?: 'ball' | 'bat' | 'stick' | 'racket' | 'glove'
  /** The ball's position relative to the near hand, or to the near foot in soccer. Missing: no ball. */
  ball?: Point
}

// The origin is the centre of the hips. The head is 13 units high, and y increases downwards.
export const poses: Record<Exclude<Sport, 'Racing' | 'Creatures'>, Pose[]> = {
  Basketball: [
    { lean: 14, nod: -14, farArm: [55, 95], nearArm: [158, 172], farLeg: [-18, -62], nearLeg: [72, -30], ball: [2, -6] },
    { lean: -2, nod: -10, farArm: [140, 192], nearArm: [174, 164], farLeg: [-4, -30], nearLeg: [14, -14], ball: [5, -6] },
    { lean: 30, nod: -18, farArm: [60, 118], nearArm: [-14, 42], farLeg: [62, -8], nearLeg: [-34, -52], ball: [5, 10] },
    { lean: -10, nod: 2, farArm: [84, 62], nearArm: [-146, -182], farLeg: [64, -12], nearLeg: [-6, -22], ball: [1, -7] },
    { lean: 4, nod: -14, farArm: [-24, 30], nearArm: [118, 140], farLeg: [80, -18], nearLeg: [-14, -34], ball: [3, -7] },
    { lean: -4, nod: -10, farArm: [62, 172], nearArm: [-62, -172], farLeg: [24, 6], nearLeg: [-26, -8] },
    { lean: 8, nod: -12, farArm: [152, 168], nearArm: [-52, 34], farLeg: [-22, -70], nearLeg: [62, -26] },
  ],
  Soccer: [
    { lean: -16, nod: 18, farArm: [78, 112], nearArm: [-78, -52], farLeg: [-14, -6], nearLeg: [74, 58], ball: [12, 0] },
    { lean: 16, nod: -6, farArm: [42, 110], nearArm: [-52, 26], farLeg: [56, -14], nearLeg: [-26, -84], ball: [46, 12] },
    { lean: -6, nod: -10, farArm: [142, 158], nearArm: [-140, -164], farLeg: [44, -46], nearLeg: [-16, -60] },
    { lean: 6, nod: 24, farArm: [70, 60], nearArm: [-60, -80], farLeg: [-10, -4], nearLeg: [82, 8], ball: [8, -8] },
  ],
  Football: [
    { lean: -6, nod: 4, farArm: [82, 104], nearArm: [-96, -188], farLeg: [34, 14], nearLeg: [-30, -22], ball: [1, -4] },
    { lean: 24, nod: -18, farArm: [84, 92], nearArm: [-16, 104], farLeg: [70, -14], nearLeg: [-26, -82], ball: [2, -3] },
    { lean: 8, nod: -24, farArm: [150, 172], nearArm: [174, 166], farLeg: [32, -50], nearLeg: [-14, -44], ball: [3, -5] },
  ],
  Baseball: [
    {
      lean: -8,
      nod: 6,
      farArm: { hand: [15, -24], bend: 1 },
      nearArm: { hand: [13, -22], bend: -1 },
      farLeg: [40, 12],
      nearLeg: [-32, -14],
      prop: 'bat',
    },
    { lean: -12, nod: 8, farArm: [86, 70], nearArm: [-84, -158], farLeg: [98, 16], nearLeg: [-6, -2], prop: 'glove', ball: [0, -3] },
    {
      lean: 4,
      nod: -4,
      farArm: { hand: [-9, -38], bend: 1 },
      nearArm: { hand: [-11, -36], bend: -1 },
      farLeg: [28, 4],
      nearLeg: [-26, -6],
      prop: 'bat',
    },
  ],
  Hockey: [
    {
      lean: 34,
      nod: -22,
      farArm: { hand: [25, 0], bend: 1 },
      nearArm: { hand: [13, -16], bend: -1 },
      farLeg: [52, 2],
      nearLeg: [-32, -54],
      prop: 'stick',
    },
    {
      lean: 20,
      nod: -12,
      farArm: { hand: [22, -4], bend: 1 },
      nearArm: { hand: [4, -20], bend: -1 },
      farLeg: [44, -10],
      nearLeg: [-30, -78],
      prop: 'stick',
    },
  ],
  Tennis: [
    {
      lean: -8,
      nod: -22,
      farArm: [158, 172],
      nearArm: [-110, -196],
      farLeg: [18, 2],
      nearLeg: [-14, -34],
      prop: 'racket',
      ball: [36, -26],
    },
    { lean: 12, nod: -4, farArm: [-60, -20], nearArm: [62, 88], farLeg: [-30, -50], nearLeg: [46, -6], prop: 'racket', ball: [26, -8] },
  ],
}
