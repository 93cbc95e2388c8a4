// Invented sports cards for the sandbox: the same number always gives the same card.

export interface CardFacts {
  player: string
  sport: string
  set: string
  parallel: string
  year: string
  number: string
  rookie: boolean
  autograph: boolean
  grade?: string
}

const names = ['Marcus Hale', 'Luka Petrovic', 'Mateo Silva', 'Emil Larsen', 'Cole Anderson', 'Ken Takahashi', 'Anton Lind']
const colors = ['#06797A', '#8A2F3B', '#2C3E66', '#B5722A', '#5B3E8C', '#2F6B3F']
const pick = <T>(list: readonly T[], n: number) => list[n % list.length] as T

export function describeCard(n: number): CardFacts {
  return {
    player: pick(names, n),
    sport: 'Basketball',
    set: 'Prime',
    parallel: 'Base',
    year: String(2016 + (n % 9)),
    number: String(n + 1),
    rookie: n % 3 === 0,
    autograph: n % 4 === 0,
  }
}

export function drawCard(n: number): string {
  const { player, year, set } = describeCard(n)
  const color = pick(colors, n)
  return `<svg xmlns="http://www.w3.org/2000/svg" width="750" height="1050"><rect width="750" height="1050" rx="30" fill="#fff"/>
<rect x="35" y="35" width="680" height="800" rx="16" fill="${color}"/><circle cx="375" cy="330" r="110" fill="#fff" opacity=".85"/>
<path d="M135 835q0-330 240-330t240 330z" fill="#fff" opacity=".85"/>
<g font-family="sans-serif" fill="#22313F"><text x="40" y="920" font-size="56" font-weight="700">${player}</text><text x="40" y="985" font-size="36">${year} ${set}</text></g></svg>`
}
