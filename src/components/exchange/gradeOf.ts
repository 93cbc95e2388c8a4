import type { CabinetCard } from '@/serve/cabinet'
import type { OfferedCard } from '@/serve/cardListing'
import { picturesOf } from '@/utils/images'

interface Graded {
  /** Grading company. */
  psa?: string
  /** The score, despite the name. Lists use `psaCompany`, details `PsaCompany`. */
  psaCompany?: string
  PsaCompany?: string
  /** Company and score, such as "PSA 10", on cards of the cabinet. */
  grade?: string
}

/** Reads grading company and score from either format. */
export function readGrade({ psa, psaCompany, PsaCompany, grade = '' }: Graded): { psa?: string; psaCompany?: string } {
  if (psa) return { psa, psaCompany: psaCompany ?? PsaCompany }
  const [company, score] = grade.split(' ')
  return company ? { psa: company, psaCompany: score } : {}
}

/** Returns "PSA 9.5", or "" for an ungraded card. */
export function gradeOf(card: Graded): string {
  const { psa, psaCompany } = readGrade(card)
  return [psa, psaCompany?.trim()].filter(Boolean).join(' ')
}

/** Converts a card of the user's cabinet for an exchange. */
export const toOffered = (card: CabinetCard): OfferedCard => ({
  cabinetId: card.cabinetId,
  img: picturesOf(card.imgs)[0],
  title: card.title,
  ...readGrade(card),
})
