/*
 * Derives a jersey's facts from a number and draws that jersey in a frame. `drawJersey` calls
 * `describeJersey` with the same number, so the picture agrees with the description in player,
 * number and signature.
 */
import { athletes } from './athletes'
import { letter, sign } from './letters'
import { createSeries, pick } from './numbers'

// Draws framed jerseys of the athletes.

const colours = [
  ['#0B3B66', '#F2C14E'],
  ['#F4F7F8', '#C42C45'],
  ['#B5302A', '#F7E7C2'],
  ['#17794B', '#FFF6DC'],
  ['#22104A', '#2BC7B0'],
  ['#1C2340', '#FF7A59'],
  ['#FFC72E', '#17235E'],
] as const

/**
 * Leaves out the two sports whose cards do not show a human figure in a jersey.
 */
const players = athletes.filter(({ sport }) => sport !== 'Creatures' && sport !== 'Racing')

export function describeJersey(n: number) {
  // The calls to `next` below run in the order of the fields. Adding or moving one would change
  // the existing jerseys.
  const next = createSeries(n, 3)
  const athlete = pick(players, n * 7)
  // Years run from 2014 to 2024. A value of 0.5 gives 2019, and the season becomes 2019-20.
  const year = 2014 + Math.floor(next() * 11)
  return {
    athlete,
    number: 1 + Math.floor(next() * 98),
    season: `${year}-${String(year + 1).slice(2)}`,
    isHome: next() > 0.5,
    isSigned: next() > 0.4,
    isWorn: next() > 0.6,
  }
}

export function drawJersey(n: number): string {
  const { athlete, number, isSigned } = describeJersey(n)
  const [main, trim] = pick(colours, n)
  // Only the last word of the name goes on the jersey, made narrower by `letter` if it exceeds its
  // maximum width.
  const name = athlete.name.split(' ').at(-1) ?? ''
  // The two light jerseys need dark ink. These values must match the entries in `colours`.
  const ink = main === '#F4F7F8' || main === '#FFC72E' ? '#17235E' : '#FFFFFF'
  return `<svg xmlns="http://www.w3.org/2000/svg" width="750" height="900" viewBox="0 0 750 900">
<rect width="750" height="900" fill="#2A2421"/><rect x="34" y="34" width="682" height="832" fill="#EFEBE3"/><path d="M34 34H716L698 52H52V848L34 866Z" fill="#000" opacity=".14"/>
<path d="M248 156L322 124Q375 168 428 124L502 156L648 256L590 374L530 338V790H220V338L160 374L102 256Z" fill="#000" opacity=".16" transform="translate(10 14)"/>
<path d="M248 156L322 124Q375 168 428 124L502 156L648 256L590 374L530 338V790H220V338L160 374L102 256Z" fill="${main}"/>
<path d="M322 124Q375 168 428 124L444 131Q375 192 306 131ZM648 256L590 374L572 363L630 244ZM102 256L160 374L178 363L120 244ZM220 768H530V790H220Z" fill="${trim}"/>
<path d="M220 338Q246 420 236 560M530 338Q504 420 514 560M300 790Q318 700 304 640" fill="none" stroke="#000" stroke-width="5" opacity=".12"/>
${letter(name, 375, 290, 46, { color: ink, anchor: 'middle', maxWidth: 270 })}
${letter(String(number), 375, 540, 190, { color: ink, anchor: 'middle', maxWidth: 220, outline: trim })}
${isSigned ? sign(athlete.name, 262, 690, 230, ink, n) : ''}
</svg>`
}
