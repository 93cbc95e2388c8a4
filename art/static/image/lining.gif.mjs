/**
 * Draws a spinner of twelve spokes whose darkest one advances clockwise by one spoke per twelfth
 * of `t`, followed by paler ones.
 */
export const frames = 12
export const delay = 70

export function draw(t) {
  const spokes = Array.from({ length: 12 }, (_, n) => {
    // Adding 12 keeps the remainder from going negative: at t = 0, spoke 11 is one step behind and
    // gets the second darkest tint.
    const tint = ['#e1e0e5', '#e1e0e5', '#d3d2d8', '#a9e3e3', '#45c5c6', '#06797a'][Math.max(0, 5 - ((Math.round(t * 12) - n + 12) % 12))]
    return `<path stroke="${tint}" stroke-width="2" stroke-linecap="round" d="M10 2.5v3.5" transform="rotate(${n * 30} 10 10)"/>`
  })
  return `<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20">${spokes.join('')}</svg>`
}
