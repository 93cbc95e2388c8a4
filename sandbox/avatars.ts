/**
 * Draws a cartoon face whose colours and haircut follow entirely from one number. The number is
 * scrambled once, and each feature then picks from its list with a different shift of the result.
 */
const backgrounds = ['#45C5C6', '#F2A65A', '#7C83DB', '#E27396', '#5AA469', '#C8553D', '#4A7FB5', '#B08BBB']
const skins = ['#F6D2B8', '#EBBE9B', '#D9A37E', '#A8714C']
const hairs = ['#2B2320', '#4A352A', '#1F2A38', '#6B4A3A']
const shirts = ['#FFFFFF', '#22313F', '#F7E1A0', '#D7EDED']

const pick = (list: string[], n: number) => list[Math.abs(n) % list.length] ?? ''

/** Draws an avatar as SVG. The same number always gives the same one. */
export function drawAvatar(n: number): string {
  // Spreads neighbouring numbers over 32 bits. Results from 2 ** 31 turn negative under `>>`,
  // hence the `Math.abs` in pick: 1 gives 2654435761, shifted by 5 this is -51266611, and its
  // remainder 3 selects the last skin.
  const mixed = (n * 2654435761) % 4294967296
  const [skin, hair] = [pick(skins, mixed >> 5), pick(hairs, mixed >> 9)]
  const cuts = [
    `<path d="M58 92c-4-40 22-58 44-58s46 16 42 58c-8-22-22-30-42-30s-36 8-44 30z" fill="${hair}"/>`,
    `<path d="M54 122c-10-60 18-90 46-90s56 30 46 90l-12-4c4-30-6-46-34-46s-38 16-34 46z" fill="${hair}"/>`,
    `<path d="M56 82c0-8 92-8 92 0l14 8H56z" fill="${hair}"/><path d="M60 82c0-62 80-62 80 0z" fill="${hair}"/>`,
  ]
  // SVG paints in document order, so the hair must follow the face that it partly covers.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="400" height="400" viewBox="0 0 200 200">
<rect width="200" height="200" fill="${pick(backgrounds, mixed >> 3)}"/>
<path d="M24 210c0-44 34-62 76-62s76 18 76 62z" fill="${pick(shirts, mixed >> 12)}"/>
<path d="M84 130h32v26c0 18-32 18-32 0z" fill="${skin}"/><ellipse cx="100" cy="98" rx="38" ry="44" fill="${skin}"/>
${pick(cuts, mixed >> 7)}
<g fill="${hair}"><circle cx="86" cy="100" r="4"/><circle cx="114" cy="100" r="4"/></g>
<path d="M88 118q12 10 24 0" fill="none" stroke="${hair}" stroke-width="3" stroke-linecap="round"/>
</svg>`
}
