import { describeCard } from '../art/cards/index'
import { players, sportOf, type SeedPlayer } from './sports'

/** What describes a card. */
export interface SeedCard {
  title: string
  sportId: number
  player?: SeedPlayer
  year: string
  brand: string
  setName: string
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
    printNo: serial.split('/')[1] ?? '',
    grade,
    rookie,
    signed: autograph,
    patch,
  }
}
