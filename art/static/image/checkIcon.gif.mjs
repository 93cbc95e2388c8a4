// A magnifying glass moves over a card with a price.
export const frames = 24
export const delay = 70

/**
 * Must start with a single M: `draw` cuts it off and writes its own after the card outline.
 */
const yen = 'M9 8l3 3.6L15 8M12 11.6v3M9.8 12h4.4'

export function draw(t) {
  const angle = t * Math.PI * 2
  // The lens circles around (15, 15.5): at t = 0 it is at (19, 15.5), at t = 0.25 at (15, 19.1).
  // One turn ends where it began, so the loop has no jump.
  const [x, y] = [15 + 4 * Math.cos(angle), 15.5 + 3.6 * Math.sin(angle)]
  return `<svg xmlns="http://www.w3.org/2000/svg" width="34" height="34"><path class="soft" d="M0 0h34v34H0z"/>
<g transform="translate(4.1 4.1) scale(.92)" class="line" style="stroke-width:1.9">
<path class="accent" d="M7.5 3.5h9A2.5 2.5 0 0 1 19 6v14a2.5 2.5 0 0 1-2.5 2.5h-9A2.5 2.5 0 0 1 5 20V6a2.5 2.5 0 0 1 2.5-2.5ZM${yen.slice(1)}"/>
<path class="white" d="M${x - 4.3} ${y}a4.3 4.3 0 1 0 8.6 0a4.3 4.3 0 1 0-8.6 0"/><path d="M${x + 3.2} ${y + 3.2}l2.8 2.8"/></g></svg>`
}
