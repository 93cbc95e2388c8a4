import { describeCard } from '../art/cards/index'
import { players, sportOf, sports, type SeedPlayer } from './sports'

export interface SeedCard {
  title: string
  sportId: number
  player?: SeedPlayer
  year: string
  brand: string
  setName: string
  /** The finish, such as its colour. */
  cardSet: string
  printNo: string
  grade: string
  rookie: boolean
  signed: boolean
  patch: boolean
}

/** Describes the card in the picture of this number. */
export function cardOf(picture: number): SeedCard {
  const { athlete, sport, year, brand, set, finish, serial, grade = '', rookie, autograph, patch } = describeCard(picture)
  const traits = [rookie && '新秀', patch && '球衣', autograph && '签字'].filter(Boolean).join('')
  const kind = sport === 'Creatures' ? 'TCG' : sport
  const words = [year, brand, set, kind, athlete.cname, athlete.name, traits, finish, serial && `${serial}编`, grade]
  return {
    title: words.filter(Boolean).join(' '),
    sportId: sportOf(sport),
    player: players.find(({ name }) => name === athlete.name),
    year,
    brand,
    setName: set,
    cardSet: finish,
    printNo: serial.split('/')[1] ?? '',
    grade,
    rookie,
    signed: autograph,
    patch,
  }
}

/** True if the title contains all words of the search text. */
export function hasWords(title: string, text: string) {
  const lower = title.toLowerCase()
  return text
    .toLowerCase()
    .split(/\s+/)
    .every((word) => lower.includes(word))
}

/** Applies a filter. 1: only cards with the attribute. 2: only cards without it. Undefined or 0: all cards. */
export const matchesChoice = (choice: number | undefined, has: boolean) => !choice || has === (choice === 1)

/** Ids of sports. `names`: Chinese names, joined by commas. */
export const sportIdsOf = (names = '') =>
  names.split(',').flatMap((name) => (name ? (sports.find((sport) => sport.name === name)?.id ?? 0) : []))
