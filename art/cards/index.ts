import { designs } from './designs'
import { describeCard, designOf } from './facts'
import { letter } from './letters'
import { pick } from './numbers'
import { createSheet } from './sheet'

// Invented sports cards for the sandbox: the same number always gives the same card.

export { describeCard, type CardFacts } from './facts'

const page = (content: string) => `<svg xmlns="http://www.w3.org/2000/svg" width="750" height="1050" viewBox="0 0 750 1050">${content}</svg>`

/** The case of a graded card, around what it holds. */
function encase(n: number, card: string): string {
  const { player, year, brand, set, number, parallel, grade = '' } = describeCard(n)
  const [company = '', score = ''] = grade.split(' ')
  const ink = '#123B46'
  const small = { color: ink, weight: 0.15, maxWidth: 380 }
  return `<rect width="750" height="1050" fill="#DDE4EA"/><rect x="10" y="10" width="730" height="1030" rx="34" fill="#F3F7FA" stroke="#fff" stroke-width="8"/>
<rect x="46" y="36" width="658" height="166" rx="14" fill="#fff" stroke="#0C7C86" stroke-width="8"/><path d="M560 40H690Q700 40 700 50V188Q700 198 690 198H560Z" fill="#0C7C86"/>
${letter(`${year} ${brand}`, 72, 88, 30, small)}${letter(`${set} #${number}`, 72, 130, 26, small)}${letter(player, 72, 178, 32, { ...small, weight: 0.2 })}
${letter(company, 630, 82, 28, { color: '#BFF3EF', anchor: 'middle' })}${letter(score, 630, 178, 78, { color: '#fff', anchor: 'middle', weight: 0.2, maxWidth: 112 })}
${parallel === 'Base' ? '' : letter(parallel, 544, 88, 20, { color: '#0C7C86', anchor: 'end', maxWidth: 150 })}
<rect x="88" y="222" width="574" height="802" rx="16" fill="#C9D3DB"/><g transform="translate(95 229) scale(.7467)">${card}</g>
<path d="M20 760L20 44Q20 20 44 20H300Z" fill="#fff" opacity=".16"/>`
}

function drawFront(n: number): string {
  const facts = describeCard(n)
  const sheet = createSheet(n, facts)
  const card = sheet.finish(pick(designs, designOf(n))(sheet))
  return facts.grade ? encase(n, card) : card
}

export const drawCard = (n: number) => page(drawFront(n))
