import { modelUrlOf } from '@/components/card/cardRules'
import { createListingSettings, listingBody, readListingSettings } from '@/components/offer/listing'
import { readPrice } from '@/components/offer/prices'
import { maxDetailPhotos } from '@/components/photo/useCardPhotos'
import type { CabinetCard, CabinetCardEntry, GradingLookupResult, Sport } from '@/serve/cabinet'
import type { CardFilter, ChosenPlayer } from '@/serve/card'
import type { OfferListing, QuoteCardBody, QuoteListingBody } from '@/serve/order'
import { CardAccess, CardType } from '@/serve/records/cabinet'
import { OfferType } from '@/serve/records/quotation'
import { serverNow } from '@/utils/clock'
import { splitList } from '@/utils/lists'
import { readTime } from '@/utils/time'

// The form of the card editor: filled from a saved card or a grading company's record, and converted to request bodies.

type Known<Record> = Partial<Omit<Record, 'jsonData' | 'extImgs' | 'id'>>

/** A card of the cabinet, or a grading company's record. */
export type CardRecord = Known<CabinetCard> &
  Known<GradingLookupResult> & {
    jsonData?: CabinetCard['jsonData'] | GradingLookupResult['jsonData']
    extImgs?: GradingLookupResult['extImgs']
  }

type TraitName = 'rc' | 'auto' | 'patch'

export interface CardForm {
  /** True for a listing, false for a card that is only kept in the cabinet. */
  isQuote: boolean
  cabinetId: number
  /** The saved `CardType`; undefined for a new card. */
  type?: number
  /** Number by which a graded card was looked up: the platform's authentication number if `isAuthenticated`, else the grading number. */
  number: string
  isAuthenticated: boolean
  /** The grading company's number of an authenticated card. */
  gradingNumber: string
  /** Company and score, such as "PSA 10". */
  grade: string
  title: string
  desc: string
  printNoS: string
  rmbPrice: string
  traits: readonly TraitName[]
  quality: number
  switchSt: number
  exchangeDays: number
  /** Time at which the listing ends; empty without one. */
  exchangeEnd: string
  /** The 3D view: URL of its description, and the photos from which it was made. */
  model: { url: string; imgs: string }
  /** Whether offers are accepted and refused automatically, by the limits below. */
  offerType: OfferType
  onLineDay: 15 | 30
  refuseRmbPrice: string
  instantRmbPrice: string
  /** The saved players, sent back unchanged if the user doesn't edit them. */
  loadedPlayers?: { player: string; playerIds: string }
}

const traitNames: TraitName[] = ['rc', 'auto', 'patch']

export const createForm = (): CardForm => ({
  isQuote: false,
  cabinetId: 0,
  number: '',
  isAuthenticated: false,
  gradingNumber: '',
  grade: '',
  title: '',
  desc: '',
  printNoS: '',
  rmbPrice: '',
  traits: [],
  quality: 1,
  switchSt: CardAccess.exchange,
  exchangeDays: 15,
  exchangeEnd: '',
  model: { url: '', imgs: '' },
  offerType: OfferType.fixed,
  onLineDay: 30,
  refuseRmbPrice: '',
  instantRmbPrice: '',
})

/** The form has no choice for "sale or exchange": such cards become "exchange". */
const readSwitch = (switchSt: number = CardAccess.exchange) => (switchSt === CardAccess.saleOrExchange ? CardAccess.exchange : switchSt)

/** The listing period of a saved card. Cards for offers and other cards keep it in separate fields. */
const readListingDays = ({ type, onLineDay }: CardRecord) =>
  (onLineDay === 15 || onLineDay === 30) && { [type === CardType.forOffers ? 'onLineDay' : 'exchangeDays']: onLineDay }

export function readCard(card: CardRecord, ratingValue = '', now = serverNow()): CardForm {
  const isAuthenticated = card.psaBarcode !== undefined || Boolean(card.authenticNumber)
  const hasExchangeEnd = card.switchSt === CardAccess.exchange && (readTime(card.onSaleExpireTs) ?? 0) * 1000 > now
  return {
    ...createForm(),
    isQuote: card.type === CardType.forOffers,
    cabinetId: card.cabinetId ?? 0,
    type: card.type,
    number: card.authenticNumber || (isAuthenticated ? '' : card.barcodeId) || ratingValue,
    isAuthenticated,
    gradingNumber: isAuthenticated ? card.barcodeId || card.psaBarcode || '' : '',
    grade: card.grade ?? '',
    title: card.title ?? '',
    desc: card.desc ?? '',
    printNoS: card.printNoS ?? '',
    rmbPrice: String(card.rmbPrice ?? ''),
    traits: traitNames.filter((name) => card[name]),
    quality: card.quality || 1,
    switchSt: readSwitch(card.switchSt),
    ...readListingDays(card),
    exchangeEnd: hasExchangeEnd ? (card.onSaleExpireTs ?? '') : '',
    model: { url: modelUrlOf({ jsonData: card.jsonData }), imgs: card.imgs ?? '' },
    loadedPlayers: card.cabinetId ? { player: card.player ?? '', playerIds: card.playerIds ?? '' } : undefined,
  }
}

/** The form's fields for the terms of a listing. */
export function readTerms(listing: OfferListing): Pick<CardForm, 'offerType' | 'refuseRmbPrice' | 'instantRmbPrice'> {
  const { offerType, refuseRmbPrice, instantRmbPrice } = readListingSettings(listing)
  const hasLimits = Number(refuseRmbPrice) > 0 || Number(instantRmbPrice) > 0
  return { offerType: hasLimits ? OfferType.open : offerType, refuseRmbPrice, instantRmbPrice }
}

export const isGraded = ({ number }: CardForm) => number !== ''

export function splitGrade(grade: string) {
  const [company = '', score = ''] = grade.split(' ')
  return { company, score }
}

/** True for companies whose photos of a graded card can be loaded. */
export const hasOwnPictures = (grade: string) => ['PSA', 'KVT', 'SGC', 'CGC'].includes(splitGrade(grade).company)

/** Finds a sport by its id, or by a grading company's category such as "TENNIS CARDS". */
export const findSport = (sports: readonly Sport[], { sportId, name = '' }: { sportId?: number; name?: string }) =>
  sports.find(({ id, ename }) => id === sportId || (!sportId && ename !== '' && name.toLowerCase().includes(ename.toLowerCase())))

// Cards store their players as two strings: names and ids, both joined by commas.

export function readPlayers({ player = '', playerIds = '' }: Pick<CabinetCard, 'player' | 'playerIds'>): ChosenPlayer[] {
  const [names, ids] = [splitList(player), splitList(playerIds)]
  return names.map((text, i) => {
    const [cname, name] = text.split('/')
    return { cname, name, ...(ids.length === names.length && { id: Number(ids[i]) }) }
  })
}

function writePlayers(players: readonly ChosenPlayer[], loaded: CardForm['loadedPlayers']) {
  const player = players.map(({ cname, name }) => [cname, name].filter(Boolean).join('/')).join(',')
  if (loaded && loaded.player === player) return loaded
  return { player, playerIds: players.flatMap(({ id }) => id ?? []).join(',') }
}

export interface Described {
  card: Pick<CardFilter, 'year' | 'brand' | 'setName' | 'cardSet'>
  sport?: Sport
  players: readonly ChosenPlayer[]
  photos: { imgs: string; extImgs: string }
}

/** The attributes of a record that aren't fields of `CardForm`. */
export const describeRecord = ({
  sportId,
  year = '',
  brand = '',
  setName = '无',
  cardSet = '',
  imgs = '',
  extImgs,
  player,
  playerIds,
}: CardRecord): Described => ({
  card: { year: String(year), brand, setName, cardSet },
  sport: sportId ? { id: sportId, name: '', ename: '' } : undefined,
  players: readPlayers({ player, playerIds }),
  photos: { imgs, extImgs: [extImgs ?? []].flat().join(',') },
})

/** Flattens a form into separate fields, so that changes from two devices can be merged field by field. */
export function toFields(form: CardForm, { card, sport, players, photos }: Described) {
  const [front = '', back = ''] = photos.imgs.split(',')
  return { ...form, ...card, year: String(card.year), sport, players, front, back, details: splitList(photos.extImgs) }
}

/** Reverses `toFields`. */
export function fromFields({
  year,
  brand,
  setName,
  cardSet,
  sport,
  players,
  front,
  back,
  details,
  ...form
}: ReturnType<typeof toFields>): [CardForm, Described] {
  const photos = { imgs: `${front},${back}`, extImgs: details.slice(0, maxDetailPhotos).join(',') }
  return [form, { card: { year, brand, setName, cardSet }, sport, players, photos }]
}

const hasTrait = ({ traits }: CardForm, name: TraitName) => Number(traits.includes(name))

function describeCard(form: CardForm, { card, sport, players, photos }: Described) {
  return {
    sportId: sport?.id ?? 0,
    year: String(card.year),
    brand: card.brand,
    setName: card.setName,
    cardSet: card.cardSet,
    ...writePlayers(players, form.loadedPlayers),
    imgs: photos.imgs,
    rmbPrice: readPrice(form.rmbPrice) ?? 0,
    auto: hasTrait(form, 'auto'),
    rc: hasTrait(form, 'rc'),
    patch: hasTrait(form, 'patch'),
    desc: form.desc,
    printNoS: form.printNoS,
  }
}

/** The grading data can't be changed after the first save. */
function describeGrade(form: CardForm, photos: Described['photos']) {
  if (!isGraded(form)) return { quality: form.quality, extImgs: photos.extImgs }
  if (form.cabinetId) return {}
  if (!form.isAuthenticated) return { grade: form.grade, barcodeId: form.number }
  return { grade: form.grade, authenticNumber: form.number, ...(form.gradingNumber && { barcodeId: form.gradingNumber }) }
}

/** URL of the 3D view; empty if the photos have changed since it was made. */
export const modelOf = ({ model }: Pick<CardForm, 'model'>, { imgs }: Pick<Described['photos'], 'imgs'>) =>
  !model.imgs || model.imgs === imgs ? model.url : ''

const describeModel = (form: CardForm, photos: Described['photos']) =>
  form.model.url ? { jsonData: JSON.stringify({ modelUrl: modelOf(form, photos) }) } : {}

/** Only cards for exchange have a listing period. */
export const isForExchange = ({ switchSt }: Pick<CardForm, 'switchSt'>) => switchSt === CardAccess.exchange

export const toCabinetEntry = (form: CardForm, described: Described): CabinetCardEntry => ({
  ...describeCard(form, described),
  ...describeGrade(form, described.photos),
  ...describeModel(form, described.photos),
  switchSt: form.switchSt,
  ...(isForExchange(form) && { onLineDay: form.exchangeDays }),
})

export const toQuoteCard = (form: CardForm, described: Described): QuoteCardBody => ({
  ...describeCard(form, described),
  ...describeGrade(form, described.photos),
  ...describeModel(form, described.photos),
  offerType: form.offerType,
  onLineDay: form.onLineDay,
  title: form.title,
})

export const toListing = (
  { offerType, onLineDay, rmbPrice, refuseRmbPrice, instantRmbPrice }: CardForm,
  cabinetId: number,
): QuoteListingBody => listingBody(createListingSettings({ offerType, onLineDay, rmbPrice, refuseRmbPrice, instantRmbPrice }), cabinetId)

export interface Missing {
  text: string
  /** Part of the form to scroll to. */
  part: 'photos' | 'title' | 'sport' | 'price'
}

/** Returns the first missing field. */
export function findMissing(
  form: CardForm,
  { sport, photos }: Pick<Described, 'sport' | 'photos'>,
  priceFirst = false,
): Missing | undefined {
  const [front, back] = photos.imgs.split(',')
  if (!front || !back) return { part: 'photos', text: '请上传卡片正反面图片' }
  if (form.isQuote && !form.title.trim()) return { part: 'title', text: '请输入卡片标题' }
  const noPrice: Missing | undefined = readPrice(form.rmbPrice) === undefined ? { part: 'price', text: '请填写卡片价值' } : undefined
  const noSport: Missing | undefined = sport ? undefined : { part: 'sport', text: '请选择卡片类型' }
  return priceFirst ? (noPrice ?? noSport) : (noSport ?? noPrice)
}
