import { athletes, type Sport } from '../art/cards/index'

// The sports and players of the seed.

export interface SeedSport {
  id: number
  name: string
  ename: string
}

export const sports: SeedSport[] = [
  { id: 1, name: '篮球', ename: 'Basketball' },
  { id: 2, name: '足球', ename: 'Soccer' },
  { id: 3, name: '橄榄球', ename: 'Football' },
  { id: 4, name: '棒球', ename: 'Baseball' },
  { id: 5, name: '冰球', ename: 'Hockey' },
  { id: 6, name: '宝可梦', ename: 'Pokemon' },
  { id: 13, name: '其他', ename: 'Other' },
]

export interface SeedPlayer {
  id: number
  /** The same as `id`: the backend's lists differ in the name. */
  playerId: number
  sportId: number
  cname: string
  name: string
  /** Object key. */
  img: string
}

/** The sport that a card is listed under. */
export const sportOf = (sport: Sport) => sports.find(({ ename }) => ename === sport)?.id ?? (sport === 'Creatures' ? 6 : 13)

const counts = new Map<number, number>()

export const players: SeedPlayer[] = athletes
  .filter(({ sport }) => sport !== 'Creatures')
  .map(({ sport, cname, name }) => {
    const sportId = sportOf(sport)
    const count = (counts.get(sportId) ?? 0) + 1
    counts.set(sportId, count)
    const id = sportId * 1000 + count
    return { id, playerId: id, sportId, cname, name, img: `userUpImage/avatars/${id}.jpg` }
  })
