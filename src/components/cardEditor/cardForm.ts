import { modelUrlOf } from '@/components/card/cardRules'
import { createListingSettings, listingBody, readListingSettings } from '@/components/offer/listing'
import { readPrice } from '@/components/offer/prices'
import { mostDetails } from '@/components/photo/useCardPhotos'
import type { CabinetCard, CabinetCardEntry, GradingLookupResult, Sport } from '@/serve/cabinet'
import type { CardFilter, ChosenPlayer } from '@/serve/card'
import type { OfferListing, QuoteCardBody, QuoteListingBody } from '@/serve/order'
import { CardAccess, CardType } from '@/serve/records/cabinet'
import { OfferType } from '@/serve/records/quotation'
import { serverNow } from '@/utils/clock'
import { splitList } from '@/utils/lists'
import { readTime } from '@/utils/time'

// The form of the card editor: what a card, or a grading company's answer, fills in, and what it is saved as.

type Known<Record> = Partial<Omit<Record, 'jsonData' | 'extImgs' | 'id'>>

/** A card of the cabinet, or what a grading company knows of one. */
export type CardRecord = Known<CabinetCard> &
  Known<GradingLookupResult> & {
    jsonData?: CabinetCard['jsonData'] | GradingLookupResult['jsonData']
    extImgs?: GradingLookupResult['extImgs']
  }

type TraitName = 'rc' | 'auto' | 'patch'

export interface CardForm {
  /** Listed for offers, or kept in the cabinet. */
  isQuote: boolean
  cabinetId: number
  /** As it was saved; absent for a new card. */
  type?: number
  /** By which a graded card was looked up: of the label, or of the platform's own authentication. */
  number: string
  isAuthenticated: boolean
  /** Of an authenticated card. */
  gradingNumber: string
  /** Company, blank, score. */
  grade: string
  title: string
  desc: string
  printNoS: string
  rmbPrice: string
  traits: readonly TraitName[]
  quality: number
  switchSt: number
  shelfDays: number
  /** Until when it is on the shelf, for a card that is. */
  shelfEnd: string
  /** Where its 3D view is described, and the photos that it was made of. */
  model: { url: string; imgs: string }
  /** 0 offers are answered by themselves within these limits, 2 they are not. */
  offerType: OfferType
  onLineDay: 15 | 30
  refuseRmbPrice: string
  instantRmbPrice: string
  /** Of a card whose players can't be told apart, as long as nobody changes them. */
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
  shelfDays: 15,
  shelfEnd: '',
  model: { url: '', imgs: '' },
  offerType: OfferType.fixed,
  onLineDay: 30,
  refuseRmbPrice: '',
  instantRmbPrice: '',
})

/** For sale as well as for exchange is no longer offered here. */
const openSwitch = (switchSt: number = CardAccess.exchange) => (switchSt === CardAccess.saleOrExchange ? CardAccess.exchange : switchSt)

/** How long it was to stand there, in the cabinet or among the offers. */
const keepDays = ({ type, onLineDay }: CardRecord) =>
  (onLineDay === 15 || onLineDay === 30) && { [type === CardType.forOffers ? 'onLineDay' : 'shelfDays']: onLineDay }

export function readCard(card: CardRecord, ratingValue = '', now = serverNow()): CardForm {
  const isAuthenticated = card.psaBarcode !== undefined || Boolean(card.authenticNumber)
  const isOnShelf = card.switchSt === CardAccess.exchange && (readTime(card.onSaleExpireTs) ?? 0) * 1000 > now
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
    switchSt: openSwitch(card.switchSt),
    ...keepDays(card),
    shelfEnd: isOnShelf ? (card.onSaleExpireTs ?? '') : '',
    model: { url: modelUrlOf({ jsonData: card.jsonData }), imgs: card.imgs ?? '' },
    loadedPlayers: card.cabinetId ? { player: card.player ?? '', playerIds: card.playerIds ?? '' } : undefined,
  }
}

/** On which terms a listing takes offers. */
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

/** Companies whose pictures of a card are taken over. */
export const hasOwnPictures = (grade: string) => ['PSA', 'KVT', 'SGC', 'CGC'].includes(splitGrade(grade).company)

/** By its id, or in a grading company's words: "TENNIS CARDS". */
export const findSport = (sports: readonly Sport[], { sportId, name = '' }: { sportId?: number; name?: string }) =>
  sports.find(({ id, ename }) => id === sportId || (!sportId && ename !== '' && name.toLowerCase().includes(ename.toLowerCase())))

// Players, as cards hold them: one text of names, another of ids.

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

/** What a record says beside the fields of the form. */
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

/** All that can be changed of a card, each by itself. */
export function toFields(form: CardForm, { card, sport, players, photos }: Described) {
  const [front = '', back = ''] = photos.imgs.split(',')
  return { ...form, ...card, year: String(card.year), sport, players, front, back, details: splitList(photos.extImgs) }
}

export function ofFields({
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
  const photos = { imgs: `${front},${back}`, extImgs: details.slice(0, mostDetails).join(',') }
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

/** What a graded card was looked up by stays as it was first saved. */
function describeGrade(form: CardForm, photos: Described['photos']) {
  if (!isGraded(form)) return { quality: form.quality, extImgs: photos.extImgs }
  if (form.cabinetId) return {}
  if (!form.isAuthenticated) return { grade: form.grade, barcodeId: form.number }
  return { grade: form.grade, authenticNumber: form.number, ...(form.gradingNumber && { barcodeId: form.gradingNumber }) }
}

/** Empty once other photos have taken the place of those that it was made of. */
export const modelOf = ({ model }: Pick<CardForm, 'model'>, { imgs }: Pick<Described['photos'], 'imgs'>) =>
  !model.imgs || model.imgs === imgs ? model.url : ''

const describeModel = (form: CardForm, photos: Described['photos']) =>
  form.model.url ? { jsonData: JSON.stringify({ modelUrl: modelOf(form, photos) }) } : {}

/** Only cards that are for exchange alone leave the shelf by themselves. */
export const isOnShelf = ({ switchSt }: Pick<CardForm, 'switchSt'>) => switchSt === CardAccess.exchange

export const toCabinetEntry = (form: CardForm, described: Described): CabinetCardEntry => ({
  ...describeCard(form, described),
  ...describeGrade(form, described.photos),
  ...describeModel(form, described.photos),
  switchSt: form.switchSt,
  ...(isOnShelf(form) && { onLineDay: form.shelfDays }),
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
  /** Of the form's parts, to lead there. */
  part: 'photos' | 'title' | 'sport' | 'price'
}

/** The first thing that keeps the card from being saved. */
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
