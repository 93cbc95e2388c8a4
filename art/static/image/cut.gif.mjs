// The corners of a crop frame move towards the card.
export const frames = 20
export const delay = 60

export function draw(t) {
  // Runs from 11 at t = 0 to 0 at t = 0.5 and back.
  const gap = 11 * (0.5 + 0.5 * Math.cos(t * Math.PI * 2))
  // `x` and `y` are signs that mirror one corner into four. For -1, -1 the bend lies at (35, 26)
  // when the gap is 0 and at (24, 15) when it is 11.
  const corner = (x, y) =>
    `<path class="line on-accent" style="stroke-width:3" d="M${60 + x * (25 + gap)} ${60 + y * (20 + gap)}V${60 + y * (34 + gap)}H${60 + x * (11 + gap)}"/>`
  return `<svg xmlns="http://www.w3.org/2000/svg" width="120" height="120" data-density="2">
<path class="line on-white" d="M44 36h32a5 5 0 0 1 5 5v38a5 5 0 0 1-5 5H44a5 5 0 0 1-5-5V41a5 5 0 0 1 5-5ZM46 74h20M46 43h28v23H46Z"/>
${[
  [-1, -1],
  [1, -1],
  [-1, 1],
  [1, 1],
]
  .map(([x, y]) => corner(x, y))
  .join('')}</svg>`
}
