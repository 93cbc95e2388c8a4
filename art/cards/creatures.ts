/*
 * Holds the artwork of the creatures as filled outlines plus a few finished SVG details, and
 * assembles a Drawing from them by name. The lookup shares no state and has no order of calls. The
 * outlines are returned raw and also painted into the details, so a caller can use the bare
 * silhouette or the complete picture.
 */
import type { Drawing } from './figure'

// The four creatures. Each fills a field of 100 × 100 units around the origin.

const eye = (x: number, y: number, r = 3.4) =>
  `<ellipse cx="${x}" cy="${y}" rx="${r}" ry="${r * 1.25}" fill="#1E1A2B"/><circle cx="${x + r * 0.3}" cy="${y - r * 0.5}" r="${r * 0.38}" fill="#fff"/>`

/**
 * The keys have to equal the English names of the Creatures in the athletes table, since the
 * lookup is by that spelling. Within a creature the shapes run from back to front: Emberfox starts
 * with its tail, and the small nose comes last so that the head doesn't hide it. The details hold
 * what is not a plain filled outline, such as the eyes and the stroked mouth of Tidalback.
 */
const creatures: Record<string, { shapes: Drawing['shapes']; details: string }> = {
  Emberfox: {
    shapes: [
      ['M14 30Q56 34 46 -4Q44 -20 52 -34Q30 -30 30 -10Q22 -16 24 -28Q8 -12 16 6Q20 18 4 22Z', '#F4572B'],
      ['M26 24Q44 22 38 0Q36 -10 40 -18Q30 -12 31 0Q26 -4 25 -10Q18 2 24 12Z', '#FFC23D'],
      ['M-26 10Q-30 44 -22 46H-12L-8 34H4L8 46H18Q24 30 14 10Z', '#F0762E'],
      ['M-20 46H-12L-10 38H-20ZM9 46H17L18 38H6Z', '#3A2230'],
      ['M-44 -42L-30 -30H-10L6 -44L6 -14Q4 8 -18 12Q-42 8 -44 -14Z', '#F0762E'],
      ['M-44 -10Q-34 -8 -28 -2Q-20 4 -14 -2Q-6 -8 6 -10Q2 8 -18 12Q-40 8 -44 -10Z', '#FFF1DC'],
      ['M-39 -34L-32 -26L-39 -20ZM1 -36L-7 -27L1 -20Z', '#3A2230'],
      ['M-22 0H-14L-18 4.5Z', '#3A2230'],
    ],
    details: eye(-31, -12) + eye(-6, -12),
  },
  Tidalback: {
    shapes: [
      ['M-34 24Q-44 44 -32 46H-20L-14 30ZM14 30L18 46H32Q42 42 32 22Z', '#3FA79A'],
      ['M-44 26Q-46 -20 0 -26Q46 -20 44 26Q0 38 -44 26Z', '#1F6FA8'],
      ['M-44 26Q-40 18 -30 20Q-20 24 -12 18Q-2 14 8 20Q20 26 30 19Q40 16 44 26Q0 40 -44 26Z', '#BFEFF2'],
      ['M0 -22L14 -12L10 4H-10L-14 -12ZM-20 -14L-16 5L-30 12L-36 0ZM20 -14L16 5L30 12L36 0Z', '#3FA3DB'],
      ['M-14 -22Q-34 -54 -4 -44Q24 -56 18 -24Q24 -38 34 -30Q20 -6 0 -18Z', '#8FE0EA'],
      ['M-22 14Q-24 -12 0 -12Q24 -12 22 14Q20 34 0 34Q-20 34 -22 14Z', '#5CC4AE'],
      ['M-16 24Q0 32 16 24Q12 33 0 33Q-12 33 -16 24Z', '#D9F6E4'],
    ],
    details: `${eye(-10, 8)}${eye(10, 8)}<path d="M-5 18Q0 22 5 18" fill="none" stroke="#1E1A2B" stroke-width="1.6" stroke-linecap="round"/>`,
  },
  Voltstag: {
    shapes: [
      ['M-8 -26L-20 -34L-16 -40L-34 -50L-28 -38L-34 -36L-12 -20ZM8 -26L20 -34L16 -40L34 -50L28 -38L34 -36L12 -20Z', '#FFD93B'],
      ['M-20 18L-24 48H-15L-10 26H10L15 48H24L20 18Z', '#4A3D8F'],
      ['M-24 48H-15L-13 40H-23ZM24 48H15L13 40H23Z', '#FFD93B'],
      ['M-24 26Q-26 0 0 0Q26 0 24 26Q0 36 -24 26Z', '#5D4DB3'],
      ['M-12 4H12L6 20L0 30L-6 20Z', '#FFF3B0'],
      ['M-14 -14L-30 -20L-20 -4ZM14 -14L30 -20L20 -4Z', '#8A78DE'],
      ['M-16 -18Q0 -30 16 -18L10 8Q0 16 -10 8Z', '#6F5ECB'],
      ['M-7 2Q0 -3 7 2Q6 12 0 12Q-6 12 -7 2Z', '#F2ECFF'],
      ['M3 -24L-5 -12H0L-3 -4L6 -15H1Z', '#FFD93B'],
      ['M-3 3H3L0 6Z', '#1E1A2B'],
    ],
    details: eye(-9, -6, 2.8) + eye(9, -6, 2.8),
  },
  Mossbear: {
    shapes: [
      ['M-30 20Q-40 48 -26 48H-8L-4 36H4L8 48H26Q40 48 30 20Z', '#6E6A74'],
      ['M-38 16Q-40 -16 0 -16Q40 -16 38 16Q36 40 0 40Q-36 40 -38 16Z', '#8C8792'],
      ['M-38 8Q-46 20 -40 32Q-32 36 -28 24ZM38 8Q46 20 40 32Q32 36 28 24Z', '#6E6A74'],
      ['M-20 18Q0 6 20 18Q20 38 0 38Q-20 38 -20 18Z', '#C9C3C0'],
      ['M-30 -36A9 9 0 1 1 -16 -42H16A9 9 0 1 1 30 -36Q38 6 0 6Q-38 6 -30 -36Z', '#8C8792'],
      ['M-32 -26Q-34 -48 0 -48Q34 -48 32 -26L24 -32L18 -22L10 -33L2 -24L-7 -34L-15 -24L-22 -33Z', '#5FA544'],
      ['M-40 6Q-34 -10 -22 -10L-24 0L-31 0L-32 9ZM40 6Q34 -10 22 -10L24 0L31 0L32 9Z', '#5FA544'],
      ['M-12 -8Q0 -18 12 -8Q12 3 0 3Q-12 3 -12 -8Z', '#E4DED8'],
      ['M-5 -10H5L0 -5Z', '#2A2530'],
      ['M2 -48Q0 -58 10 -58Q12 -50 2 -48ZM1 -47Q-10 -50 -9 -57Q1 -56 1 -47Z', '#8ED15C'],
    ],
    details: eye(-15, -17) + eye(15, -17),
  },
}

export function drawCreature(name: string): Drawing {
  // An unknown name yields an empty drawing instead of an error, so a misspelt key shows as a card
  // without a figure.
  const { shapes, details } = creatures[name] ?? { shapes: [], details: '' }
  // The eyes are added after the painted shapes, because anything earlier in the string would be
  // covered by the head.
  const painted = shapes.map(([path, paint]) => `<path d="${path}" fill="${paint}"/>`).join('')
  // One fixed box serves all four creatures, whatever the name. Its right edge 52 is the tip of
  // Emberfox's tail, and its bottom 48 the feet of Voltstag and Mossbear.
  return { shapes, details: painted + details, box: { left: -46, top: -54, right: 52, bottom: 48 } }
}
