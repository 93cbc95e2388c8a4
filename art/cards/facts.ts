/*
 * Derives the facts of a card from its number alone, so nothing has to be stored. The sport and
 * the set follow from arithmetic on n, while the remaining choices use a series seeded with n.
 * These draws are order-dependent: adding, removing or moving a call of next changes the later
 * facts of existing cards.
 */
import { athletes, type Athlete, type Sport } from './athletes'
import { createSeries, pick } from './numbers'

// Describes each card: player, set, parallel, grade.

export interface CardFacts {
  player: string
  athlete: Athlete
  sport: Sport
  brand: string
  set: string
  parallel: Parallel
  /** The Chinese name of `parallel`. */
  finish: string
  year: string
  /** The card's number in the checklist of its set. */
  number: string
  /** Such as "07/99"; empty for cards that aren't numbered. */
  serial: string
  rookie: boolean
  autograph: boolean
  patch: boolean
  /** Such as "KVT 9.5". Graded cards are drawn in a plastic case. */
  grade?: string
}

/**
 * `run` is the number of copies; 0 means the parallel isn't numbered.
 */
const parallels = {
  Base: { cname: '基础卡', run: 0 },
  Silver: { cname: '银折', run: 0 },
  'Red Wave': { cname: '红波折', run: 99 },
  'Blue Shimmer': { cname: '蓝闪', run: 150 },
  'Green Scale': { cname: '绿鳞', run: 75 },
  'Purple Ice': { cname: '紫冰', run: 25 },
  Gold: { cname: '金折', run: 10 },
  Black: { cname: '黑金', run: 1 },
} as const
export type Parallel = keyof typeof parallels

/**
 * Repeats act as weights: Silver has three of the eleven places and Base two.
 */
const finishes: Parallel[] = [
  'Silver',
  'Base',
  'Red Wave',
  'Silver',
  'Blue Shimmer',
  'Gold',
  'Base',
  'Purple Ice',
  'Green Scale',
  'Silver',
  'Black',
]

/** Brand and name of each set, in the order of `designs`. */
export const sets = [
  ['Lumora', 'Prime'],
  ['Verdane', 'Heritage Court'],
  ['Kestrel', 'Nightline'],
  ['Halden', 'First Edition'],
  ['Orbis', 'Meridian'],
  ['Lumora', 'Facet'],
  ['Kestrel', 'Overtime'],
  ['Verdane', 'Threads'],
  ['Halden', 'Gate Pass'],
  ['Orbis', 'Contour'],
  ['Kestrel', 'Split Second'],
  ['Lumora', 'Ninety'],
] as const
/**
 * Index of the Threads set in `sets`; it has to follow if the order changes.
 */
const threads = 7

const sports: Sport[] = [
  'Basketball',
  'Soccer',
  'Basketball',
  'Football',
  'Creatures',
  'Basketball',
  'Baseball',
  'Tennis',
  'Basketball',
  'Soccer',
  'Hockey',
  'Basketball',
  'Racing',
]

/**
 * Steps of 5 visit all twelve sets before one repeats, since 5 and 12 share no factor. Cards 0, 1
 * and 2 get designs 0, 5 and 10; each further dozen shifts by one, so card 12 gets 1.
 */
export const designOf = (n: number) => (n * 5 + Math.floor(n / sets.length)) % sets.length

export function describeCard(n: number): CardFacts {
  const next = createSeries(n)
  const sport = pick(sports, n)
  const known = athletes.filter((athlete) => athlete.sport === sport)
  const athlete = pick(known, Math.floor(n / sports.length) + Math.floor(next() * known.length))
  const [brand, set] = pick(sets, designOf(n))
  const parallel = pick(finishes, Math.floor(next() * finishes.length))
  const { run } = parallels[parallel]
  const first = 2016 + Math.floor(next() * 10)
  const isWinterSport = sport === 'Basketball' || sport === 'Hockey'
  const isPerson = sport !== 'Creatures'
  // Padded to the width of the run: copy 7 of 99 becomes "07". Without a run no draw is taken
  // here.
  const copy = run ? String(1 + Math.floor(next() * run)).padStart(String(run).length, '0') : ''
  const patch = isPerson && designOf(n) === threads
  // The fields are evaluated from top to bottom, so their order is part of the result. For a
  // person the autograph's draw precedes the patch test and is taken even when a patch already
  // guarantees the autograph.
  return {
    player: athlete.name,
    athlete,
    sport,
    brand,
    set,
    parallel,
    finish: parallels[parallel].cname,
    year: isWinterSport ? `${first}-${String(first + 1).slice(2)}` : String(first),
    number: String(1 + Math.floor(next() * 300)),
    serial: copy && `${copy}/${run}`,
    rookie: isPerson && next() < 0.35,
    autograph: isPerson && (next() < 0.28 || patch),
    patch,
    grade: next() < 0.2 ? pick(['KVT 10', 'KVT 9.5', 'KVT 9', 'KVT 10', 'KVT 8.5'], Math.floor(next() * 5)) : undefined,
  }
}
