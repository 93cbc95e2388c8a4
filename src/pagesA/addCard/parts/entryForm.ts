import { readGrade } from '@/components/exchange/gradeOf'
import { cabinetApi, type CabinetCard, type CatalogueCardEntry, type ManualCardForm } from '@/serve/cabinet'
import type { CatalogueCard } from '@/serve/card'
import { prepareUpdate } from '@/services/prepareUpdate'
import { picturesOf } from '@/utils/images'
import { getSportName } from '@/utils/text'

// The form for a card of the exchange market, and the request bodies made from it.

export const gradingCompanies = ['PSA', 'BGS']
/** In the backend's format, including the space before 9.5. */
export const grades = ['1', '1.5', '2', '2.5', '3', '3.5', '4', '4.5', '5', '5.5', '6', '6.5', '7', '7.5', '8', '8.5', '9', ' 9.5', '10']
export const makers = ['Panini', 'Upper', 'Deck', 'Topps', 'Fleer', 'SkyBox', 'Onyx', 'Leaf']

export const createEntry = () => ({
  title: '',
  comment: '',
  /** `psa` is the grading company, `psaCompany` the grade. They are sent only together. */
  psa: '',
  psaCompany: '',
  /** 0 until chosen, like `year`. */
  sportId: 0,
  year: 0,
  brand: '',
  setName: '',
  cardSet: '',
  player: '',
  /** 0 for a typed name, like `teamId`. */
  playerId: 0,
  team: '',
  teamId: 0,
  cardNum: '',
  printNum: '',
  rc: 0,
  auto: 0,
  patch: 0,
})

export type CardEntry = ReturnType<typeof createEntry>

export const coverOf = ({ img, imgs }: CabinetCard) => img || picturesOf(imgs)[0]

/** The editable fields of a card that is in the cabinet. */
export function entryOf(card: CabinetCard): Pick<CardEntry, 'comment' | 'psa' | 'psaCompany'> {
  const { psa = '', psaCompany = '' } = readGrade(card)
  return { comment: card.comment ?? '', psa, psaCompany: grades.find((grade) => grade.trim() === psaCompany.trim()) ?? psaCompany }
}

/** Builds the request that saves changes to a card in the cabinet. Company and grade are saved together. */
export function toCabinetChange(catalogueCard: CatalogueCard, held: CabinetCard, { comment, psa, psaCompany }: CardEntry, img: string) {
  const { cabinetId } = held
  return prepareUpdate({
    before: held,
    read: () => cabinetApi.getCardLibraryDetail({ cabinetId }),
    toFields(stored) {
      const { comment: storedComment, ...grade } = entryOf(stored)
      return { comment: storedComment, grade, img: coverOf(stored) }
    },
    editedFields: { comment, grade: { psa, psaCompany }, img },
    toBody: (now) => ({
      ...toCatalogueEntry(catalogueCard, { ...createEntry(), comment: now.comment, ...now.grade }, now.img ?? ''),
      cabinetId,
    }),
  })
}

const requiredFields = [
  ['sportId', '请选择体育类型'],
  ['year', '请选择年代'],
  ['brand', '请选择厂商'],
  ['setName', '请选择系列'],
  ['cardSet', '请选择子系列'],
  ['player', '请选择球员'],
  ['team', '请选择球队'],
  ['cardNum', '请输入卡片编号'],
  ['printNum', '请输入限编'],
  ['title', '请输入标题'],
] as const satisfies readonly (readonly [keyof CardEntry, string])[]

/** Returns the message for the first missing field of a card entered by hand. */
export const findMissing = (entry: CardEntry) => requiredFields.find(([name]) => !String(entry[name] || '').trim())?.[1]

const gradingOf = ({ psa, psaCompany }: CardEntry) => (psa && psaCompany ? { psa, psaCompany } : {})

export const toCatalogueEntry = ({ id, title = '' }: CatalogueCard, entry: CardEntry, img: string): CatalogueCardEntry => ({
  cardsetItemId: id,
  title,
  img,
  comment: entry.comment.trim(),
  ...gradingOf(entry),
})

const placeOf = (list: readonly string[], value: string) => Math.max(list.indexOf(value), 0)

export function toManualEntry(entry: CardEntry, img: string): ManualCardForm {
  const { psa, psaCompany, sportId, ...fields } = entry
  const texts = ['title', 'comment', 'setName', 'cardSet', 'player', 'team', 'cardNum', 'printNum'] as const
  for (const name of texts) fields[name] = fields[name].trim()
  return {
    ...fields,
    img,
    sportId,
    sportType: getSportName(sportId),
    ...gradingOf(entry),
    pasIndex: placeOf(gradingCompanies, psa),
    psaCompanyIndex: placeOf(grades, psaCompany),
    cplayer: '',
    id: null,
    isFavorite: false,
  }
}
