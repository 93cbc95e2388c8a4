/*
 * Produces text as SVG strokes in two ways. `letter` lays out block capitals from a table of
 * glyphs, measures the line, and then scales and places every point. `sign` joins curves for
 * capitals and small letters into one handwritten line, moving a pen along the baseline, with
 * small variations from a seeded series.
 */
import { createSeries, round } from './numbers'

// Letters drawn as paths, so that cards look the same whatever fonts a machine has.

/** Strokes of each character, on a field 4 wide and 6 high. */
const glyphs: Record<string, string> = {
  A: 'M0 6V1L1 0H3L4 1V6M0 3.7H4',
  B: 'M0 3H3L4 4V5L3 6H0V0H3L4 1V2L3 3',
  C: 'M4 1.3V1L3 0H1L0 1V5L1 6H3L4 5V4.7',
  D: 'M0 0H3L4 1V5L3 6H0Z',
  E: 'M4 0H0V6H4M0 3H3',
  F: 'M4 0H0V6M0 3H3',
  G: 'M4 1.3V1L3 0H1L0 1V5L1 6H3L4 5V3.2H2.4',
  H: 'M0 0V6M4 0V6M0 3H4',
  I: 'M0 0V6',
  J: 'M3.4 0V5L2.4 6H1L0 5V4.5',
  K: 'M0 0V6M4 0L.3 3.3M1.5 2.4L4 6',
  L: 'M0 0V6H3.5',
  M: 'M0 6V0L2.4 3.4L4.8 0V6',
  N: 'M0 6V0L4 6V0',
  O: 'M1 0H3L4 1V5L3 6H1L0 5V1Z',
  P: 'M0 6V0H3L4 1V2.5L3 3.5H0',
  Q: 'M1 0H3L4 1V5L3 6H1L0 5V1ZM2.5 4.4L4.2 6.4',
  R: 'M0 6V0H3L4 1V2.4L3 3.4H0M2 3.4L4 6',
  S: 'M4 1.2V1L3 0H1L0 1V2L1 3H3L4 4V5L3 6H1L0 5V4.8',
  T: 'M0 0H4M2 0V6',
  U: 'M0 0V5L1 6H3L4 5V0',
  V: 'M0 0L2 6L4 0',
  W: 'M0 0L1.3 6L2.7 1.4L4.1 6L5.4 0',
  X: 'M0 0L4 6M4 0L0 6',
  Y: 'M0 0L2 3.1L4 0M2 3.1V6',
  Z: 'M0 0H4L0 6H4',
  0: 'M1 0H3L4 1V5L3 6H1L0 5V1Z',
  1: 'M0 1.1L1.5 0V6',
  2: 'M0 1.2V1L1 0H3L4 1V2.2L0 6H4',
  3: 'M0 1L1 0H3L4 1V2L3 3H1.5M3 3L4 4V5L3 6H1L0 5',
  4: 'M3 6V0L0 4.2H4',
  5: 'M4 0H0V2.5H3L4 3.5V5L3 6H1L0 5',
  6: 'M4 1L3 0H1L0 1V5L1 6H3L4 5V3.7L3 2.7H0',
  7: 'M0 0H4L1.5 6',
  8: 'M1 3L0 2V1L1 0H3L4 1V2L3 3H1L0 4V5L1 6H3L4 5V4L3 3',
  9: 'M4 3.3H1L0 2.3V1L1 0H3L4 1V5L3 6H1L0 5',
  '-': 'M0 3.2H2',
  '/': 'M0 6.5L2.2 -.5',
  '.': 'M0 5.9V6',
  "'": 'M0 0V1.4',
  '#': 'M1.2 0L.6 6M3.4 0L2.8 6M0 2H4M0 4H4',
}

const widthOf = (glyph: string) => Math.max(...[...glyph.matchAll(/[MLH](-?[\d.]+)/g)].map(([, x]) => Number(x)))

export interface LetterStyle {
  color: string
  /** Stroke width relative to the height. */
  weight?: number
  /**
   * Which part of the text is at `x`. The default is the start.
   */
  anchor?: 'start' | 'middle' | 'end'
  /** The letters get smaller if the text would be wider than this. */
  maxWidth?: number
  /** How far the letters lean to the right, relative to their height. */
  slant?: number
  /** Space between letters, in units of `glyphs`. */
  gap?: number
  /**
   * Colour of a wider stroke under the letters. Without it, each letter is drawn once.
   */
  outline?: string
  extra?: string
}

/** Draws text in capital letters, with the baseline at `y`. */
export function letter(text: string, x: number, y: number, height: number, style: LetterStyle): string {
  const { color, weight = 0.17, anchor = 'start', maxWidth = Infinity, slant = 0, gap = 1, outline, extra = '' } = style
  // Distance from one glyph's field to the next, including the stroke's width: 0.17 * 6 + 1 = 2.02
  // by default.
  const advance = weight * 6 + gap
  const placed: [glyph: string, x: number][] = []
  let width = 0
  for (const character of text.toUpperCase()) {
    const glyph = glyphs[character]
    if (glyph) placed.push([glyph, width])
    // A space, or a character without a glyph, draws nothing and takes up 2.6 units.
    width += glyph ? widthOf(glyph) + advance : 2.6
  }
  // Replaces the last gap with one stroke width, so the total runs from outer edge to outer edge.
  // A single T gives 4 + 1.02 = 5.02.
  width += weight * 6 - advance
  // Strokes extend beyond the field by half their width.
  const scale = Math.min((height * (1 - weight)) / 6, maxWidth / width)
  const thick = weight * 6 * scale
  // Moves the centre of the stroke inwards by half its thickness, so the ink and not its centre
  // line starts at the edge.
  const left = x + thick / 2 - (anchor === 'middle' ? (width * scale) / 2 : anchor === 'end' ? width * scale : 0)
  // A `py` of 6 is the baseline, where the slant has no effect. The shift to the right grows
  // towards the top.
  const place = (px: number, py: number) =>
    `${round(left + px * scale + (6 - py) * scale * slant)} ${round(y - thick / 2 - (6 - py) * scale)}`
  const path = placed
    .map(([glyph, offset]) => {
      // Current point within the glyph. H changes only x and V only y, so the other value must be
      // remembered. Both then become L with a full point, because a slanted vertical stroke can't
      // be written as V.
      let [px, py] = [0, 0]
      return glyph.replace(/([MLHV])(-?[\d.]+)(?: (-?[\d.]+))?/g, (_, command: string, first: string, second?: string) => {
        if (command === 'V') py = Number(first)
        else px = Number(first)
        if (second !== undefined) py = Number(second)
        return `${command === 'M' ? 'M' : 'L'}${place(px + offset, py)}`
      })
    })
    .join('')
  const stroke = (paint: string, w: number) =>
    `<path d="${path}" fill="none" stroke="${paint}" stroke-width="${round(w)}" stroke-linecap="square" stroke-miterlimit="3" ${extra}/>`
  // The outline goes first and is 1.9 times as thick, which leaves 0.45 of the thickness visible
  // on each side.
  return (outline ? stroke(outline, thick * 1.9) : '') + stroke(color, thick)
}

/** Handwritten capital letters, 2 wide and about 2.5 high, above a baseline at 0. */
const capitals: [letters: string, path: string][] = [
  ['A', 'M0 .1Q.7 -2.2 1.2 -2.6Q1.2 -1 1.7 0M.1 -.7Q1 -1.3 2 -.9'],
  ['BDPR', 'M.5 .2Q.5 -1.4 .8 -2.4M-.2 -1.7Q.6 -3.1 1.6 -2.5Q2.2 -1.5 .6 -1.2Q1.4 -.9 2 -.1'],
  ['CEGOQ', 'M1.7 -2.1Q1.1 -3 .3 -1.9Q-.4 -.2 .7 .1Q1.4 .2 2 -.5'],
  ['LIJT', 'M-.2 -1.9Q.9 -3.2 1.3 -2.1Q1.2 .2 .2 .3Q-.4 -.2 .6 -.3Q1.3 -.1 2 -.2'],
  ['HK', 'M.2 -2.4Q.1 -1 0 .1M1.6 -2.5Q1.2 -1 1.3 .1M-.1 -1.1Q.9 -1.6 2 -.1'],
  ['WUV', 'M0 -2.3Q.1 -.2 .5 .1Q.9 -1 1 -1.8Q1.1 -.2 1.4 .1Q1.8 -1.4 2 -2.3'],
  ['MNX', 'M-.1 .2Q.3 -2.1 .6 -2.5Q.7 -1 .9 -.3Q1.3 -1.9 1.6 -2.2Q1.5 -.8 2 -.1'],
  ['SYZF', 'M1.8 -2.3Q.7 -3 .6 -1.9Q1.8 -1 1 0Q.4 .5 -.2 -.2M1 0Q1.6 -.1 2 -.4'],
]
/**
 * Letters with a loop above the others. They are tested before `deep` and the low letters.
 */
const tall = /[bdfhklt]/
const deep = /[gjpqyz]/

/** Draws a handwritten signature of this width, with the baseline at `y`. */
export function sign(name: string, x: number, y: number, width: number, color: string, seed: number): string {
  const next = createSeries(seed)
  const words = name.split(' ')
  // Estimates the length as 0.8 units per character and 2.4 per word. A name of 7 characters in 2
  // words has 10.4 units, so a width of 230 gives about 22 per unit.
  const unit = width / (name.length * 0.8 + words.length * 2.4)
  const high = unit * 1.5
  let pen = x
  let path = ''
  // Turns alternating x and y values into positions relative to the pen and the baseline. It reads
  // `pen` when called, so the pen may move only after a letter has been added.
  const to = (...points: number[]) => points.map((value, i) => round(i % 2 ? y + value * high : pen + value * unit)).join(' ')
  for (const [first = '', ...rest] of words) {
    // The capital's path supplies the M that starts a word. A first character outside the table
    // adds nothing, and the small letters then continue from the previous point.
    const capital = capitals.find(([letters]) => letters.includes(first))?.[1] ?? ''
    path += capital.replace(/(-?[\d.]+) (-?[\d.]+)/g, (_, px: string, py: string) => to(Number(px) * 1.25, Number(py) * 1.15))
    // The capitals end at x = 2, which the factor 1.25 above turns into 2.5. The first small
    // letter therefore joins on.
    pen += unit * 2.5
    for (const [i, character] of rest.entries()) {
      // As in quick handwriting, letters get flatter and wider towards the end.
      const size = 0.95 - (i / (rest.length + 1)) * 0.6
      // Between 0.72 and 1.02 units, plus up to 0.3 towards the end of the word. Each letter's
      // curve ends at this x, just above the baseline, where the next one begins.
      const step = 0.72 + next() * 0.3 + (i / rest.length) * 0.3
      if (tall.test(character))
        path += `C${to(step, -size, step * 1.1, -2.5, step * 0.7, -2.2)}C${to(step * 0.2, -1.8, step * 0.3, 0.2, step, -0.1)}`
      else if (deep.test(character))
        path += `C${to(step * 0.2, -size, step * 0.8, -size, step * 0.6, 0.3)}C${to(step * 0.4, 1.7, -step * 0.6, 1.3, step, -0.1)}`
      else if ('mnuwvr'.includes(character))
        path += `Q${to(step * 0.3, -size * 1.5, step * 0.5, -0.1)}Q${to(step * 0.8, -size * 1.4, step, -0.1)}`
      else path += `C${to(step * 0.9, -size * 0.3, step * 0.6, -size * 1.4, step * 0.3, -size * 0.6)}Q${to(step * 0.3, 0.2, step, -0.1)}`
      pen += step * unit
    }
    pen += unit * 0.7
  }
  path += `M${to(0.4, 0)}Q${round(x + width * 0.55)} ${round(y + high * 0.7)} ${round(x + width * 0.1)} ${round(y + high * 0.9)}`
  return `<path d="${path}" fill="none" stroke="${color}" stroke-width="${round(width / 70)}" stroke-linecap="round" stroke-linejoin="round" transform="rotate(-5 ${round(x + width / 2)} ${round(y)})"/>`
}
