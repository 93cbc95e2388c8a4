/*
 * Builds a plain object from a card: a copy limited to the listed fields, plus its image, title
 * and last valuation point.
 */
import type { CardValuationPoint, ChecklistCardDetail } from '@/serve/cabinet'

const publicFields = [
  'imgOss',
  'title',
  'soldCount',
  'viewCount',
  'grades',
  'player',
  'year',
  'brand',
  'setName',
  'printNum',
  'cardSet',
  'cteam',
  'sportId',
] as const satisfies (keyof ChecklistCardDetail)[]

/** The record that the share page reads. */
export function describeForShare(cardSetItemId: number, card: ChecklistCardDetail, valuation: readonly CardValuationPoint[] = []) {
  // Points must run from oldest to newest; without points, the value and date become null.
  const last = valuation.at(-1)
  return {
    cardInfo: Object.fromEntries(publicFields.map((field) => [field, card[field]])),
    img: card.imgOss,
    title: card.title,
    latestDomesticValue: last?.domestic ?? null,
    latestDate: last?.date ?? null,
    cardSetItemId,
  }
}
