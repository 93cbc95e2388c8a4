import { describeCard } from '../art/cards/index'
import { players, sportOf, sports, type SeedPlayer } from './sports'

/** What describes a card. */
export interface SeedCard {
  title: string
  sportId: number
  player?: SeedPlayer
  year: string
  brand: string
  setName: string
  /** Its finish. */
  cardSet: string
  printNo: string
  grade: string
  rookie: boolean
  signed: boolean
  patch: boolean
}

/** The card that the picture of the same number shows. */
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

/** Whether a text says all the words that somebody looks for. */
export function hasWords(title: string, text: string) {
  const lower = title.toLowerCase()
  return text
    .toLowerCase()
    .split(/\s+/)
    .every((word) => lower.includes(word))
}

/** 1 only those with it, 2 only those without; absent all. */
export const fits = (choice: number | undefined, has: boolean) => !choice || has === (choice === 1)

/** Ids of the sports whose Chinese names are joined by commas. */
export const sportIdsOf = (names = '') =>
  names.split(',').flatMap((name) => (name ? (sports.find((sport) => sport.name === name)?.id ?? 0) : []))
