/*
 * Composes the back of a card as one string of SVG elements, where later pieces lie over earlier
 * ones. The facts on the sheet choose the column headings and the year the table counts back from,
 * and a number series seeded from the card fills the table. Heading and rows are built first, then
 * set into the final template together with the figure and the labels.
 */
import type { Sport } from './athletes'
import { sets } from './facts'
import { letter } from './letters'
import { createSeries, round } from './numbers'
import type { Sheet } from './sheet'

/**
 * Three headings for each sport, matched by index to the three x positions in drawReverse; a
 * fourth would land at x 0.
 */
const columns: Record<Sport, string[]> = {
  Basketball: ['PTS', 'REB', 'AST'],
  Soccer: ['APP', 'GLS', 'AST'],
  Football: ['YDS', 'TD', 'INT'],
  Baseball: ['AVG', 'HR', 'RBI'],
  Hockey: ['GP', 'G', 'A'],
  Tennis: ['WON', 'LOST', 'ACES'],
  Racing: ['RACES', 'WINS', 'PTS'],
  Creatures: ['SPEED', 'FORCE', 'CALM'],
}

/** Draws a card's reverse: the player, statistics of five seasons, and the number of this copy. */
export function drawReverse(s: Sheet): string {
  const { dark, main, bright, pale } = s.palette
  const { facts } = s
  // The offset keeps this seed apart from the plain n with which describeCard seeds the same card.
  const next = createSeries(s.n + 900)
  // The year may be a span such as "2019-20"; its first four characters give 2019.
  const season = Number(facts.year.slice(0, 4))
  const text = (words: string, x: number, y: number, height: number, color: string, anchor: 'start' | 'middle' | 'end' = 'middle') =>
    letter(words, x, y, height, { color, anchor, weight: 0.16 })
  const xs = [330, 480, 630]
  const head = text('YEAR', 150, 636, 26, '#fff') + columns[facts.sport].map((name, i) => text(name, xs[i] ?? 0, 636, 26, '#fff')).join('')
  const rows = Array.from({ length: 5 }, (_, row) => {
    const y = 692 + row * 52
    // The range narrows by 7 per column and rises by 2 per season: with next() at 0.5, row 0 shows
    // 19 in the first column and 12 in the third.
    const numbers = xs.map((x, i) => text(String(Math.round(4 + next() * (30 - i * 7) + row * 2)), x, y, 27, dark))
    // Rows 0, 2 and 4 get a pale stripe. A card of 2021 lists 2016 to 2020, the five years before
    // its own.
    return `${row % 2 ? '' : `<rect x="60" y="${y - 39}" width="630" height="52" fill="${pale}"/>`}${text(String(season - 5 + row), 150, y, 27, main)}${numbers.join('')}`
  }).join('')
  // Position in the checklist of sets, counted from 1, so the Facet set prints as T06; a pair that
  // isn't found would give 0.
  const place = sets.findIndex(([brand, set]) => brand === facts.brand && set === facts.set) + 1
  return `<rect width="750" height="1050" fill="${s.foil}"/><rect x="30" y="30" width="690" height="990" rx="20" fill="#fff"/>
<path d="M30 50Q30 30 50 30H700Q720 30 720 50V430L30 540Z" fill="${s.fade('g', [bright, main, dark])}"/><path d="M30 50Q30 30 50 30H700Q720 30 720 50V430L30 540Z" fill="${s.texture}"/>
${s.figure({ x: 540, y: 290, width: 300, height: 420 })}
<path d="M60 66H190L216 96V186H60Z" fill="#fff"/>${letter(facts.number, 136, 158, 62, { color: dark, anchor: 'middle', weight: 0.2, maxWidth: 120 })}
${letter(facts.player.split(' ')[0] ?? '', 60, 300, 46, { color: '#fff', maxWidth: 330 })}${letter(facts.player.split(' ')[1] ?? '', 60, 372, 58, { color: '#fff', weight: 0.2, maxWidth: 330 })}
${letter(facts.sport, 60, 424, 28, { color: pale })}
<rect x="60" y="596" width="630" height="56" fill="${dark}"/>${head}${rows}
${letter(`${facts.year} ${facts.brand} ${facts.set}`, 60, 972, 25, { color: dark, maxWidth: 440 })}${letter(`T${String(place).padStart(2, '0')}-${round(s.n)}`, 60, 1002, 17, { color: main })}
${s.serial(690, 984, dark, 'end')}`
}
