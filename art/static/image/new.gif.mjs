/**
 * Draws a speech bubble with the word NEW that hops up by 1.4 in the first half of `t` and rests
 * in the second.
 */
export const frames = 12
export const delay = 90

export function draw(t) {
  const lift = Math.max(0, Math.sin(t * Math.PI * 2)) * 1.4
  return `<svg xmlns="http://www.w3.org/2000/svg" width="21" height="15"><g transform="translate(0 ${-lift})">
<path class="red" d="M5.5 2.5h10a4.5 4.5 0 0 1 0 9H6l-3 2.8V11A4.5 4.5 0 0 1 5.5 2.5Z"/>
<text class="white" x="10.8" y="9.6" font-size="7.2" font-weight="700" text-anchor="middle">NEW</text></g></svg>`
}
