// A magnifying glass circles over a row of cards.
export const frames = 18
export const delay = 80

/**
 * `x` is where the straight top edge starts; the rounded corners extend the card from x - 4 to x +
 * 23. Starts 33 apart therefore leave gaps of 6.
 */
const card = (x) => `M${x} 42h19a4 4 0 0 1 4 4v29a4 4 0 0 1-4 4H${x}a4 4 0 0 1-4-4V46a4 4 0 0 1 4-4Z`

export function draw(t) {
  const angle = t * Math.PI * 2
  // The path is a flat ellipse, x from 34 to 86 and y from 49 to 67.
  const [x, y] = [60 + 26 * Math.cos(angle), 58 + 9 * Math.sin(angle)]
  return `<svg xmlns="http://www.w3.org/2000/svg" width="120" height="120" data-density="2">
<path class="line on-white" d="${card(17.5)}${card(50.5)}${card(83.5)}"/>
<path class="line on-accent" style="stroke-width:3.5;fill:#11393b" d="M${x - 13} ${y}a13 13 0 1 0 26 0a13 13 0 1 0-26 0M${x + 9.5} ${y + 9.5}l10 10"/>
<path class="line on-white" d="M${x - 5} ${y + 0.5}l3.5 3.5 6.5-7.5"/></svg>`
}
