/*
 * Turns card records from the backend into label and value rows for a fact table, and a lookup
 * result's pictures into one list. Missing values become empty texts, so a row stays in place
 * without its value. Only the authentication and PSA population rows of a lookup come and go.
 */
import type { Fact } from '@/components/card/FactTable.vue'
import type { CabinetCard, GradingLookupResult, Sport } from '@/serve/cabinet'
import { picturesOf } from '@/utils/images'

/**
 * A missing flag reads the same as 0: "No".
 */
const yesNo = (flag: number | undefined) => (flag ? 'Yes' : 'No')

/** Facts about a cabinet card. */
export const factsOf = (card: Partial<Omit<CabinetCard, 'authenticNumber'>>, sports: readonly Sport[]): Fact[] => [
  ['类型', (card.sportId && sports.find(({ id }) => id === card.sportId)?.name) || ''],
  ['年代', card.year ?? ''],
  ['厂商', card.brand ?? ''],
  ['系列', card.setName ?? ''],
  ['球员', card.player ?? ''],
  ['限编', card.printNoS ?? ''],
  ['评级分数', card.grade ?? ''],
  ['签字', yesNo(card.auto)],
  ['新秀', yesNo(card.rc)],
  ['球衣', yesNo(card.patch)],
]

/** Facts about a card found by its grading number or authentication number. */
export function lookupFacts(found: GradingLookupResult, number: string): Fact[] {
  // "PSA 10" gives company "PSA" and score "10". Without a grade both are empty, which also leaves
  // out the PSA rows below.
  const [company = '', score = ''] = (found.grade ?? '').split(' ')
  // Decides what `number` means: with a `psaBarcode`, even an empty one, it is the authentication
  // number and the barcode is shown as the grading number.
  const isAuthenticated = found.psaBarcode !== undefined
  const { pop_down: population, pop_down_higher: higher } = found.jsonData ?? {}
  return [
    ...(isAuthenticated ? [['鉴真编号', number] as const] : []),
    ['评级编号', isAuthenticated ? (found.psaBarcode ?? '') : number],
    ['评级分数', score],
    ['评级机构', company],
    ['卡片类型', found.sport === 'BASKETBALL CARDS' ? '篮球/Basketball' : (found.sport ?? '')],
    ['年代', found.year ?? ''],
    ['厂商', found.brand ?? ''],
    ['系列', found.setName ?? ''],
    ['球员', found.player ?? ''],
    ['卡片序号', found.cardNum ?? ''],
    ['限编', found.printNoS ?? ''],
    ['卡种', found.cardSet ?? ''],
    ...(company === 'PSA' ? [['POPULATION', String(population ?? '')] as const, ['POPULATION HIGHER', String(higher ?? '')] as const] : []),
  ]
}

/** Number of copies that BGS has graded 8.5 or higher, by grade. Empty for other companies. */
export function populationOf({ grade, jsonData = {} }: GradingLookupResult): Fact[] {
  if (!grade?.startsWith('BGS')) return []
  const { pop_85, pop_9, pop_95, pop_10, pop_10_black } = jsonData
  // Counts may arrive as texts, which `+` would join instead of adding. Missing or unreadable
  // counts become 0.
  const counts = [pop_85, pop_9, pop_95, pop_10, pop_10_black].map((count) => Number(count) || 0)
  // Must keep the order of `counts`, because the two are paired by index.
  const names = ['BGS 8.5', 'BGS 9', 'BGS 9.5', 'BGS 10', 'BGS 10 黑标']
  return [...names.map((name, i) => [name, String(counts[i])] as const), ['总数', String(counts.reduce((sum, count) => sum + count, 0))]]
}

/**
 * Order: front, back, then the extra pictures, which come as a list or as one text. The first
 * filter narrows the type, the second drops empty texts.
 */
export const lookupPictures = ({ img, imgBack, extImgs = [] }: Pick<GradingLookupResult, 'img' | 'imgBack' | 'extImgs'>): string[] =>
  [img, imgBack, ...(typeof extImgs === 'string' ? picturesOf(extImgs) : extImgs)]
    .filter((picture) => picture !== undefined)
    .filter(Boolean)
