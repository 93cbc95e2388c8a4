/*
 * Holds the users' cards in one map by id, fills it with samples, and offers the functions that
 * look up, change, search and describe them. Sample cards are built from a picture number, so that
 * text and image agree, and then get a price and a state by position. Cards that users add or edit
 * go through fillCard, which guards identity and ownership and derives the title and the expiry.
 * Searches return the stored records themselves, while describeCard makes a copy with details for
 * one viewer.
 */
import { createSeries, describeJersey } from '../art/cards/index'
import type { CabinetCard, CabinetSearchBody } from '@/serve/cabinet'
import type { CabinetBrief } from '@/serve/order'
import { asCardExtras, CardAccess, CardStatus, CardType, jersey } from '@/serve/records/cabinet'
import { readJson } from '@/platform/records'
import { broker, collector, memberIds, seller } from './accounts'
import { fail, nextId, now, state, timeText } from './answer'
import { cardOf, matchesChoice, hasWords, sportIdsOf } from './cards'
import { isFavourite } from './favourites'
import { describePerson } from './people'
import { backPicture, cardPicture, jerseyPicture } from './pictures'
import { firstItem } from './sales'
import { players, sportOf, type SeedPlayer } from './sports'

// The users' cards. Chats, orders, offers and the warehouse share and change these records.

const never = '0001-01-01 00:00:00'

/**
 * Without a player both fields are undefined.
 */
const describePlayer = (player?: SeedPlayer) => ({
  player: player && `${player.cname}/${player.name}`,
  playerIds: player && String(player.id),
})

/** Creates a card that matches the picture of this number. */
export function createCard(cabinetId: number, userId: number, picture: number, more: Partial<CabinetCard> = {}): CabinetCard {
  // `more` is spread last and so overrides everything derived from the picture. Only graded cards
  // have a barcode; the others get a quality instead.
  const { title, sportId, player, year, brand, setName, cardSet, printNo, grade, rookie, signed, patch } = cardOf(picture)
  return {
    cabinetId,
    userId,
    cardsetItemId: firstItem + picture,
    type: CardType.ordinary,
    status: CardStatus.held,
    switchSt: CardAccess.shown,
    title,
    imgs: `${cardPicture(picture)},${backPicture(picture)}`,
    extImgs: '',
    sportId,
    year: year.slice(0, 4),
    brand,
    setName,
    cardSet,
    ...describePlayer(player),
    printNoS: printNo,
    printNo,
    rc: Number(rookie),
    auto: Number(signed),
    patch: Number(patch),
    ...(grade ? { grade, barcodeId: String(81_000_000 + cabinetId) } : { quality: 1 }),
    jsonData: {},
    onSaleExpireTs: never,
    sortId: 0,
    ...more,
  }
}

/** Describes the framed shirt in the picture of this number. */
function describeShirt(n: number): Partial<CabinetCard> {
  const { athlete, number, season, isHome, isSigned, isWorn } = describeJersey(n)
  const title = [
    season,
    athlete.cname,
    athlete.name,
    isHome ? '主场球衣' : '客场球衣',
    `${number}号`,
    isWorn && '实战上身',
    isSigned && '亲笔签名',
  ]
    .filter(Boolean)
    .join(' ')
  // These fields replace those of the trading card that createCard derives from the same number.
  // The undefined ones are needed: they clear its set item, grade and barcode.
  return {
    title,
    ...describePlayer(players.find(({ name }) => name === athlete.name)),
    sportId: sportOf(athlete.sport),
    year: season.slice(0, 4),
    brand: '',
    setName: '',
    cardSet: '',
    printNo: '',
    printNoS: '',
    cardsetItemId: undefined,
    imgs: jerseyPicture(n),
    subType: jersey,
    auto: Number(isSigned),
    rc: 0,
    patch: 0,
    grade: undefined,
    barcodeId: undefined,
    quality: 1,
  }
}

/** Fields of a card for offers that isn't listed yet. Only its owner sees it. */
export const unlisted = { type: CardType.forOffers, status: CardStatus.held, switchSt: CardAccess.hidden }

/** States of the sample cards, in turn, so that owners of several cards have different ones. */
const sampleStates = (cabinetId: number): Partial<CabinetCard>[] => [
  { switchSt: CardAccess.sale, desc: '四角尖，卡面无划痕' },
  { switchSt: CardAccess.shown },
  { switchSt: CardAccess.saleOrExchange },
  { switchSt: CardAccess.hidden },
  { switchSt: CardAccess.exchange, onLineDay: 15, onSaleExpireTs: timeText(now() + 15 * 86_400_000) },
  { switchSt: CardAccess.sale, status: CardStatus.trading },
  { type: CardType.forOffers, status: CardStatus.listed, offerId: cabinetId + 200_000 },
  { switchSt: CardAccess.sale, quality: 2, desc: '右下角有压痕' },
  { ...unlisted, wareCabinetId: cabinetId + 300_000, authenticNumber: String(90_000_000 + cabinetId) },
  { switchSt: CardAccess.saleOrExchange, subType: jersey },
]

/**
 * The position in this list determines a sample card's id, picture, price and state. Inserting an
 * owner shifts all cards after it.
 */
const owners = [...Array<number>(26).fill(collector), ...Array<number>(20).fill(seller), ...Array<number>(4).fill(broker), ...memberIds]
const firstCard = 600_001
/** Auctions use the pictures before this one. */
const firstPicture = 120

const firstShirt = 640_001
/** Number of framed shirts, owned by three verified sellers. */
const shirts = 24

export const cards = state(
  () =>
    new Map([
      ...owners.map((userId, i): [number, CabinetCard] => {
        const [cabinetId, value] = [firstCard + i, createSeries(i, 5)()]
        // The exponent gives many cheap cards and few expensive ones, from 30 to about 11,900
        // yuan; a value of 0.5 gives 599. Every seventh card costs half a yuan more, so that some
        // prices aren't whole.
        const rmbPrice = Math.round(30 * 10 ** (value * 2.6)) + (i % 7 ? 0 : 0.5)
        return [cabinetId, createCard(cabinetId, userId, firstPicture + i, { rmbPrice, ...sampleStates(cabinetId)[i % 10] })]
      }),
      ...Array.from({ length: shirts }, (_, i): [number, CabinetCard] => {
        // The shirts go in turn to the members at positions 1, 4 and 7.
        const [cabinetId, userId = seller] = [firstShirt + i, memberIds[1 + (i % 3) * 3]]
        // Prices are multiples of 50, from 200 to 3,200 yuan.
        const rmbPrice = 200 + Math.round(createSeries(i, 9)() * 60) * 50
        return [cabinetId, createCard(cabinetId, userId, i, { ...describeShirt(i), rmbPrice, switchSt: CardAccess.shown + (i % 4) })]
      }),
    ]),
)

/**
 * Accepts ids as numbers or text. A missing id becomes NaN, matches no card and fails like an
 * unknown one.
 */
export const findCard = (cabinetId: number | string | undefined) => cards.get(Number(cabinetId)) ?? fail(500, '卡片不存在')

/** Newest first. */
export const cardsOf = (userId: number) => [...cards.values()].filter((card) => card.userId === userId).reverse()

/** Hidden cards are visible only to their owner. */
export const canSee = ({ switchSt, userId }: CabinetCard, viewer: number) => switchSt > 0 || userId === viewer

/** Creates the title of a card from its attributes. */
const nameCard = ({ year, brand, setName, player, cardSet, printNoS, grade, rc, patch, auto }: Partial<CabinetCard>) =>
  [
    year,
    brand,
    setName,
    player?.replaceAll('/', ' '),
    [rc && '新秀', patch && '球衣', auto && '签字'].filter(Boolean).join(''),
    cardSet,
    printNoS && `${printNoS}编`,
    grade,
  ]
    .filter(Boolean)
    .join(' ')

/** Applies the changes that an owner saves. */
function fillCard(card: CabinetCard, change: Partial<CabinetCard>) {
  const { cabinetId, userId, jsonData } = card
  // Id and owner are written back after the change, so a request can't move a card to another user
  // or key. Extras that can't be read leave the old ones in place.
  Object.assign(card, change, { cabinetId, userId, jsonData: readJson(change.jsonData, asCardExtras) ?? jsonData })
  // A new set name without a title means that the title has to be composed again from the
  // attributes.
  if (change.setName !== undefined && !change.title) card.title = nameCard(card)
  // Other edits, such as a new price, must not restart the period of a listing.
  if (change.switchSt === undefined && change.onLineDay === undefined) return
  // Cards for offers are listed by their status, ordinary cards by being open to exchange. With 15
  // days, the listing expires 15 days from now; without a number of days, or when not listed, it
  // never does.
  const isListed = card.type === CardType.forOffers ? card.status === CardStatus.listed : card.switchSt === CardAccess.exchange
  card.onSaleExpireTs = isListed && card.onLineDay ? timeText(now() + card.onLineDay * 86_400_000) : never
}

export function addCard(userId: number, entry: Partial<CabinetCard>): CabinetCard {
  const card: CabinetCard = {
    cabinetId: nextId(),
    userId,
    type: CardType.ordinary,
    status: CardStatus.held,
    switchSt: CardAccess.shown,
    imgs: '',
    extImgs: '',
    jsonData: {},
    onSaleExpireTs: never,
    sortId: 0,
  }
  // The entry is applied over the defaults by the same rules as an edit, so an id or owner in it
  // is ignored.
  fillCard(card, entry)
  cards.set(card.cabinetId, card)
  return card
}

/** Returns the user's card. Fails if it belongs to somebody else or is being traded. */
export function findOwnCard(cabinetId: number | undefined, userId: number): CabinetCard {
  const card = findCard(cabinetId)
  // Somebody else's card gives the same message as one that doesn't exist.
  if (card.userId !== userId) fail(500, '卡片不存在')
  // Cards for offers are exempt from this lock.
  if (card.type !== CardType.forOffers && card.status === CardStatus.trading) fail(500, '卡片交易中，暂时不能修改')
  return card
}

export const changeCard = (userId: number, change: Partial<CabinetCard>) => fillCard(findOwnCard(change.cabinetId, userId), change)

/** The card in responses to this viewer. */
export const describeCard = (card: CabinetCard, viewer: number): CabinetCard => ({
  ...describePerson(card.userId),
  ...card,
  isFavorite: isFavourite(viewer, card.cabinetId),
})

/** The card as part of an order. */
export const briefOf = ({ cabinetId, title = '', imgs, rmbPrice = 0, wareCabinetId }: CabinetCard): CabinetBrief => ({
  cabinetId,
  title,
  imgs,
  rmbPrice,
  wareCabinetId,
})

const measures: Record<string, (card: CabinetCard) => number | string> = {
  rmb_price: ({ rmbPrice = 0 }) => rmbPrice,
  // Times are compared as text, which works because the year comes first and all parts have a
  // fixed width. Cards without an expiry come first in ascending order.
  on_sale_expire_ts: ({ onSaleExpireTs = never }) => onSaleExpireTs,
}

/**
 * Compares by several fields, given as two parallel lists separated by commas; the first
 * difference decides. `rmb_price,on_sale_expire_ts` with `desc` sorts by falling price and then by
 * rising expiry, since a missing direction means ascending. Unknown names count as equal.
 */
function compare(a: CabinetCard, b: CabinetCard, { sortType = '', ascSort = '' }: Partial<CabinetSearchBody>) {
  for (const [i, name] of sortType.split(',').entries()) {
    const [left, right] = [measures[name]?.(a) ?? 0, measures[name]?.(b) ?? 0]
    if (left !== right) return left < right === (ascSort.split(',')[i] !== 'desc') ? -1 : 1
  }
  return 0
}

/** Returns the cards that match a search and are visible to the viewer. */
export function findCards(search: Partial<CabinetSearchBody>, viewer: number): CabinetCard[] {
  // 0 stands for all owners.
  const owner = Number(search.userID ?? search.userId ?? 0)
  const top = search.topCabinetIds?.split(',').map(Number) ?? []
  const sportIds = sportIdsOf(search.cardType)
  // The keyword also contains the names of the sports.
  const words = search.keyword?.replace(search.cardType ?? '', '').trim()
  // An empty or missing list accepts every value; `1,3` accepts 1 and 3.
  const isOneOf = (list: string | undefined, value: number) => !list || list.split(',').map(Number).includes(value)
  const isWanted = (card: CabinetCard) =>
    (!owner || card.userId === owner) &&
    card.userId !== search.searchother &&
    canSee(card, viewer) &&
    isOneOf(search.status, card.status) &&
    isOneOf(search.switchSt, card.switchSt) &&
    (search.type === undefined || card.type === search.type) &&
    (search.subType === undefined || card.subType === search.subType) &&
    (!words || hasWords(card.title ?? '', words)) &&
    (!sportIds.length || sportIds.includes(card.sportId ?? 0)) &&
    (!search.priceMin || (card.rmbPrice ?? 0) >= search.priceMin) &&
    (!search.priceMax || (card.rmbPrice ?? 0) <= search.priceMax) &&
    matchesChoice(search.sign, Boolean(card.auto)) &&
    matchesChoice(search.rc, Boolean(card.rc)) &&
    matchesChoice(search.isGrade, Boolean(card.grade))
  // Pinned cards come before all others, which follow by falling `sortId`.
  const rank = ({ cabinetId, sortId = 0 }: CabinetCard) => (top.includes(cabinetId) ? Infinity : sortId)
  // The map keeps the order of insertion, so reversing it puts the newest first. The sort is
  // stable and keeps this order for ties.
  const found = [...cards.values()].filter(isWanted).reverse()
  // Equal ranks are tested first because two pinned cards would otherwise give Infinity -
  // Infinity, which is NaN.
  return found.toSorted((a, b) => (rank(a) === rank(b) ? compare(a, b, search) : rank(b) - rank(a)))
}
