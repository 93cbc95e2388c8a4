import type { CabinetCard } from '@/serve/cabinet'
import type { OfferedCard } from '@/serve/cardListing'
import { picturesOf } from '@/utils/images'

interface Graded {
  /** Grading company. */
  psa?: string
  /** Grade, by the first name in lists and by the second in details. */
  psaCompany?: string
  PsaCompany?: string
  /** Both in one, of a card that was not entered for this market. */
  grade?: string
}

/** Company and grade of a card, however it tells them. */
export function readGrade({ psa, psaCompany, PsaCompany, grade = '' }: Graded): { psa?: string; psaCompany?: string } {
  if (psa) return { psa, psaCompany: psaCompany ?? PsaCompany }
  const [company, score] = grade.split(' ')
  return company ? { psa: company, psaCompany: score } : {}
}

/** "PSA 9.5"; empty for an ungraded card. */
export function gradeOf(card: Graded): string {
  const { psa, psaCompany } = readGrade(card)
  return [psa, psaCompany?.trim()].filter(Boolean).join(' ')
}

/** A card of the user's cabinet, as it is offered for exchange. */
export const toOffered = (card: CabinetCard): OfferedCard => ({
  cabinetId: card.cabinetId,
  img: picturesOf(card.imgs)[0],
  title: card.title,
  ...readGrade(card),
})
