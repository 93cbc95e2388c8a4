/*
 * Draws the car from fixed outlines in the colours and number of the kit. The outlines are
 * returned both as bare shapes and, painted, at the start of the details, so one list feeds both
 * and they can't drift apart.
 */
import type { Drawing, Kit } from './figure'
import { letter } from './letters'

/** Draws a single-seat racing car from the side, with its nose to the right. */
export function drawCar({ jersey, trim, number, mirrored }: Kit): Drawing {
  const wheel = (x: number) => [`M${x - 13} 16a13 13 0 1 0 26 0a13 13 0 1 0 -26 0Z`, '#1B1D26'] as [string, string]
  // Painted in this order, so the wheels at the end cover the body.
  const shapes: Drawing['shapes'] = [
    ['M-66 -16H-46V-10L-50 10H-58L-56 -8H-66Z', trim],
    ['M-60 12L-48 -6Q-30 -12 -18 -20L-8 -22L-2 -8H16L50 6L66 14V20H-56Z', jersey],
    ['M52 18H76L74 24H50Z', trim],
    ['M-6 -9Q-8 -22 4 -22Q14 -21 14 -8Z', '#F5F6FA'],
    ['M-30 8L-20 0H14L24 12L18 20H-24Z', trim],
    wheel(-38),
    wheel(42),
  ]
  const rim = (x: number) =>
    `<circle cx="${x}" cy="16" r="10.4" fill="none" stroke="${trim}" stroke-width="1.2"/><circle cx="${x}" cy="16" r="6.4" fill="#C9D0DC"/><path d="M${x} 10V22M${x - 6} 16H${x + 6}M${x - 4.2} 11.8L${x + 4.2} 20.2M${x + 4.2} 11.8L${x - 4.2} 20.2" stroke="#5B6272" stroke-width="1.2"/>`
  // With mirrored set, the number is flipped about its own centre, which cancels a flip of the
  // whole car and keeps the digits readable.
  const details = `<path d="M4 -17H13.6V-12H5Z" fill="#22304A"/><path d="M-5 -19Q4 -24 12 -18" fill="none" stroke="${jersey}" stroke-width="1.8"/><path d="M-20 -11Q-10 -22 -2 -8H18" fill="none" stroke="#1B1D26" stroke-width="2.2" stroke-linecap="round"/>
${rim(-38)}${rim(42)}<g transform="translate(-3 16.6)${mirrored ? ' scale(-1 1)' : ''}">${letter(number, 0, 0, 12, { color: jersey, weight: 0.2, anchor: 'middle', slant: 0.2 })}</g><path d="M18 -4L50 9" stroke="#fff" stroke-width="1.6" opacity=".7"/>`
  const painted = shapes.map(([path, paint]) => `<path d="${path}" fill="${paint}"/>`).join('')
  // The box is written by hand from the outlines: the bottom 29, for instance, is the wheel centre
  // 16 plus radius 13. Moving an outer point means changing it too.
  return { shapes, details: painted + details, box: { left: -66, top: -22, right: 76, bottom: 29 } }
}
