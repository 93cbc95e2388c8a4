/*
 * Builds the SVG content of a card's front or back from its number. Each call describes the card,
 * creates its own sheet, draws on it and passes the finished markup through the same wrapper,
 * which adds a labelled case when the facts contain a grade and otherwise returns the card
 * unchanged.
 */
import { drawReverse } from './back'
import { designs } from './designs'
import { describeCard, designOf, type CardFacts } from './facts'
import { letter } from './letters'
import { pick } from './numbers'
import { createSheet } from './sheet'

// Draws both sides of a card without the outer `<svg>`, so that other drawings can include them.

/** Draws a graded card in its plastic case. */
function encase({ player, year, brand, set, number, parallel, grade }: CardFacts, card: string): string {
  if (!grade) return card
  // "ABC 9.5" puts ABC above the score 9.5. A single word leaves the score empty, and anything
  // after a second space is dropped.
  const [company = '', score = ''] = grade.split(' ')
  const ink = '#123B46'
  const small = { color: ink, weight: 0.15, maxWidth: 466 }
  // The nested svg shrinks the card's 750 by 1050 drawing to 560 by 784, the same proportions, so
  // the card needs no other coordinates inside the case.
  return `<rect width="750" height="1050" fill="#DDE4EA"/><rect x="10" y="10" width="730" height="1030" rx="34" fill="#F3F7FA" stroke="#fff" stroke-width="8"/>
<rect x="46" y="36" width="658" height="166" rx="14" fill="#fff" stroke="#0C7C86" stroke-width="8"/><path d="M560 40H690Q700 40 700 50V188Q700 198 690 198H560Z" fill="#0C7C86"/>
${letter(`${year} ${brand} ${set}`, 72, 88, 28, small)}${letter(`${parallel} #${number}`, 72, 130, 26, small)}${letter(player, 72, 180, 34, { ...small, weight: 0.2 })}
${letter(company, 630, 82, 28, { color: '#BFF3EF', anchor: 'middle' })}${letter(score, 630, 178, 78, { color: '#fff', anchor: 'middle', weight: 0.2, maxWidth: 112 })}
<rect x="88" y="222" width="574" height="802" rx="16" fill="#C9D3DB"/><svg x="95" y="229" width="560" height="784" viewBox="0 0 750 1050">${card}</svg>
<path d="M20 760L20 44Q20 20 44 20H300Z" fill="#fff" opacity=".16"/>`
}

export function drawFront(n: number): string {
  const sheet = createSheet(n, describeCard(n))
  return encase(sheet.facts, sheet.finish(pick(designs, designOf(n))(sheet)))
}

export function drawBack(n: number): string {
  const sheet = createSheet(n, describeCard(n))
  return encase(sheet.facts, sheet.finish(drawReverse(sheet)))
}
