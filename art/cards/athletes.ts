// The athletes on the cards. All of them are fictional.

export type Sport = 'Basketball' | 'Soccer' | 'Football' | 'Baseball' | 'Hockey' | 'Tennis' | 'Racing' | 'Creatures'

export interface Athlete {
  sport: Sport
  /**
   * The name in Chinese characters.
   */
  cname: string
  /**
   * At most two words in the table below: the card's reverse splits it at the space and prints the
   * two parts on separate lines, so a third word would not appear there.
   */
  name: string
  /** Skin tone from 0 (light) to 4 (dark). */
  skin: number
  isWoman: boolean
}

/**
 * Typed by Sport, so a sport without a list here fails to compile. describeCard picks from a
 * sport's list by position, so inserting or reordering rows changes which athlete a card number
 * shows.
 */
const names: Record<Sport, [cname: string, name: string, skin?: number, isWoman?: boolean][]> = {
  Basketball: [
    ['马库斯·霍尔', 'Marcus Hale', 3],
    ['德安德烈·温特斯', 'DeAndre Winters', 4],
    ['卢卡·佩特罗维奇', 'Luka Petrovic', 0],
    ['杰伦·布鲁克斯', 'Jalen Brooks', 3],
    ['陈海峰', 'Chen Haifeng', 1],
    ['泰隆·韦斯特', 'Tyrone West', 4],
    ['阿玛拉·奥科耶', 'Amara Okoye', 4, true],
    ['伊利亚·索林', 'Ilya Sorin', 0],
  ],
  Soccer: [
    ['马特奥·席尔瓦', 'Mateo Silva', 2],
    ['埃米尔·拉尔森', 'Emil Larsen', 0],
    ['卡里姆·贝纳利', 'Karim Benali', 2],
    ['奥利弗·格兰特', 'Oliver Grant', 1],
    ['林晓雨', 'Lin Xiaoyu', 1, true],
    ['塔德奥·蒙戈', 'Tadeo Mungo', 3],
  ],
  Football: [
    ['科尔·安德森', 'Cole Anderson', 0],
    ['特雷·杰克逊', 'Trey Jackson', 4],
    ['布罗迪·卡斯特', 'Brody Castor', 1],
  ],
  Baseball: [
    ['高桥健', 'Ken Takahashi', 1],
    ['米格尔·阿科斯塔', 'Miguel Acosta', 2],
    ['韦德·哈洛', 'Wade Harlow', 0],
  ],
  Hockey: [
    ['安东·林德', 'Anton Lind', 0],
    ['雅克·特伦林', 'Jacques Tremlin', 1],
  ],
  Tennis: [
    ['艾琳·德米尔', 'Aylin Demir', 1, true],
    ['尼科·瓦萨里', 'Nico Vasari', 2],
  ],
  Racing: [
    ['雷米·福尔坦', 'Remy Fortan', 0],
    ['佐伊·哈特曼', 'Zoe Hartmann', 0, true],
  ],
  Creatures: [
    ['焰尾狐', 'Emberfox'],
    ['潮汐龟', 'Tidalback'],
    ['雷角鹿', 'Voltstag'],
    ['苔石熊', 'Mossbear'],
  ],
}

const sports = Object.keys(names) as Sport[]
/**
 * Rows that leave out skin and isWoman, as the creatures do, get 0 and false here, so readers of
 * an Athlete never meet undefined.
 */
export const athletes: Athlete[] = sports.flatMap((sport) =>
  names[sport].map(([cname, name, skin = 0, isWoman = false]) => ({ sport, cname, name, skin, isWoman })),
)
