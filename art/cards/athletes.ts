// The people of the cards. None of them exists.

export type Sport = 'Basketball' | 'Soccer' | 'Football' | 'Baseball' | 'Hockey' | 'Tennis' | 'Racing' | 'Creatures'

export interface Athlete {
  sport: Sport
  cname: string
  name: string
}

const names: Record<Sport, [cname: string, name: string][]> = {
  Basketball: [
    ['马库斯·霍尔', 'Marcus Hale'],
    ['德安德烈·温特斯', 'DeAndre Winters'],
    ['卢卡·佩特罗维奇', 'Luka Petrovic'],
    ['杰伦·布鲁克斯', 'Jalen Brooks'],
    ['陈海峰', 'Chen Haifeng'],
    ['泰隆·韦斯特', 'Tyrone West'],
    ['阿玛拉·奥科耶', 'Amara Okoye'],
    ['伊利亚·索林', 'Ilya Sorin'],
  ],
  Soccer: [
    ['马特奥·席尔瓦', 'Mateo Silva'],
    ['埃米尔·拉尔森', 'Emil Larsen'],
    ['卡里姆·贝纳利', 'Karim Benali'],
    ['奥利弗·格兰特', 'Oliver Grant'],
    ['林晓雨', 'Lin Xiaoyu'],
    ['塔德奥·蒙戈', 'Tadeo Mungo'],
  ],
  Football: [
    ['科尔·安德森', 'Cole Anderson'],
    ['特雷·杰克逊', 'Trey Jackson'],
    ['布罗迪·卡斯特', 'Brody Castor'],
  ],
  Baseball: [
    ['高桥健', 'Ken Takahashi'],
    ['米格尔·阿科斯塔', 'Miguel Acosta'],
    ['韦德·哈洛', 'Wade Harlow'],
  ],
  Hockey: [
    ['安东·林德', 'Anton Lind'],
    ['雅克·特伦林', 'Jacques Tremlin'],
  ],
  Tennis: [
    ['艾琳·德米尔', 'Aylin Demir'],
    ['尼科·瓦萨里', 'Nico Vasari'],
  ],
  Racing: [
    ['雷米·福尔坦', 'Remy Fortan'],
    ['佐伊·哈特曼', 'Zoe Hartmann'],
  ],
  Creatures: [
    ['焰尾狐', 'Emberfox'],
    ['潮汐龟', 'Tidalback'],
    ['雷角鹿', 'Voltstag'],
    ['苔石熊', 'Mossbear'],
  ],
}

const sports = Object.keys(names) as Sport[]
export const athletes: Athlete[] = sports.flatMap((sport) => names[sport].map(([cname, name]) => ({ sport, cname, name })))
export const women = new Set(['Amara Okoye', 'Lin Xiaoyu', 'Aylin Demir', 'Zoe Hartmann'])
