/*
 * Derives the sample players from the athletes drawn on the sample cards, and adds invented ones
 * to make a long checklist. Player ids contain the sport: the thousands are the sport id, and the
 * rest is a number within that sport.
 */
import { athletes, type Sport } from '../art/cards/index'

// Sample sports and players.

interface SeedSport {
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
  /** Same as `id`: the backend's lists use different names. */
  playerId: number
  sportId: number
  cname: string
  name: string
  /** Object key. */
  img: string
}

/** Sport id for a sample card. */
export const sportOf = (sport: Sport) => sports.find(({ ename }) => ename === sport)?.id ?? (sport === 'Creatures' ? 6 : 13)

const counts = new Map<number, number>()

export const players: SeedPlayer[] = athletes
  .filter(({ sport }) => sport !== 'Creatures')
  .map(({ sport, cname, name }) => {
    const sportId = sportOf(sport)
    // Numbers follow the order of `athletes`, so an athlete inserted in the middle shifts the ids
    // and picture paths of later ones in the same sport.
    const count = (counts.get(sportId) ?? 0) + 1
    counts.set(sportId, count)
    // The third basketball player gets 1003. A sport must stay below 100 athletes, because the
    // checklist's further players start at 100.
    const id = sportId * 1000 + count
    return { id, playerId: id, sportId, cname, name, img: `userUpImage/avatars/${id}.jpg` }
  })

/** Names for further players in the checklist. The letter J has more than one page. */
const givenNames = [
  ['贾马尔', 'Jamal'],
  ['乔纳斯', 'Jonas'],
  ['朱利安', 'Julian'],
  ['杰罗姆', 'Jerome'],
  ['约翰', 'Johan'],
  ['贾维尔', 'Javier'],
  ['亚当', 'Adam'],
  ['本诺', 'Benno'],
  ['卡尔文', 'Calvin'],
  ['埃利', 'Eli'],
  ['诺亚', 'Noah'],
  ['罗文', 'Rowan'],
  ['维托', 'Vito'],
] as const
const familyNames = [
  ['奥斯特', 'Oster'],
  ['普赖斯', 'Price'],
  ['兰登', 'Landon'],
  ['科瓦奇', 'Kovac'],
] as const

/**
 * Each of the first five sports gets 31 further players: six J names with four family names each,
 * and seven others with one.
 */
export const checklistPlayers: SeedPlayer[] = [
  ...players,
  ...sports.slice(0, 5).flatMap(({ id: sportId }) =>
    givenNames.flatMap(([cname, name], n) =>
      familyNames.slice(0, name.startsWith('J') ? 4 : 1).map(([family, familyName], m) => {
        // Julian Landon in basketball has n = 2 and m = 2, which gives 1122. The step of 10 leaves
        // room for ten family names.
        const id = sportId * 1000 + 100 + n * 10 + m
        return { id, playerId: id, sportId, cname: `${cname}·${family}`, name: `${name} ${familyName}`, img: '' }
      }),
    ),
  ),
]
