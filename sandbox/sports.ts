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
  { id: 7, name: '其他', ename: 'Other' },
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

const names: Record<number, [cname: string, name: string][]> = {
  1: [
    ['马库斯·霍尔', 'Marcus Hale'],
    ['德安德烈·温特斯', 'DeAndre Winters'],
    ['卢卡·佩特罗维奇', 'Luka Petrovic'],
    ['杰伦·布鲁克斯', 'Jalen Brooks'],
    ['陈海峰', 'Chen Haifeng'],
    ['泰隆·韦斯特', 'Tyrone West'],
  ],
  2: [
    ['马特奥·席尔瓦', 'Mateo Silva'],
    ['埃米尔·拉尔森', 'Emil Larsen'],
    ['卡里姆·贝纳利', 'Karim Benali'],
    ['奥利弗·格兰特', 'Oliver Grant'],
  ],
  3: [
    ['科尔·安德森', 'Cole Anderson'],
    ['特雷·杰克逊', 'Trey Jackson'],
  ],
  4: [
    ['高桥健', 'Ken Takahashi'],
    ['米格尔·阿科斯塔', 'Miguel Acosta'],
  ],
  5: [['安东·林德', 'Anton Lind']],
}

export const players: SeedPlayer[] = Object.entries(names).flatMap(([sport, list]) =>
  list.map(([cname, name], i) => {
    const id = Number(sport) * 1000 + i + 1
    return { id, playerId: id, sportId: Number(sport), cname, name, img: `userUpImage/avatars/${id}.jpg` }
  }),
)
