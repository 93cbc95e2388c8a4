/*
 * Answers searches, trade lists, price charts and grade counts from one generated list of sales
 * per picture and market. `createSales` draws a list from a number series when it is first needed,
 * and `salesOf` keeps it in `known`, so the different queries agree with each other. A sale stores
 * its age in days instead of a date, and functions that need dates take `now`. Catalogue ids
 * become picture numbers through `pictureOfItem`; a search goes through all pictures of a market,
 * while `findSales` reads only one.
 */
import { createSeries } from '../art/cards/index'
import type { CardTradesQuery, GradePopulation, HistoryPeriod, PriceHistoryPoint, SoldTradeRecord, TradeSearchBody } from '@/serve/card'
import { getOrCreate, timeText } from './answer'
import { cardOf, hasWords } from './cards'
import { usdRate } from './money'
import { cardPicture } from './pictures'
import { knownCards } from './recognition'

// Past sales of the catalogue's cards, generated from the card's number, with dates relative to today.

export const firstItem = 300_001
const day = 86_400_000

/** Picture number of a catalogue id; undefined if unknown. */
export const pictureOfItem = (itemId: number) => (itemId >= firstItem && itemId < firstItem + knownCards ? itemId - firstItem : undefined)

export interface Sale {
  /**
   * Unique across both markets, as it joins a market letter, the picture and the position in the
   * list: `o12x0` is the newest overseas sale of picture 12.
   */
  id: string
  picture: number
  title: string
  /** "RAW" for an ungraded copy. */
  grade: string
  /** In dollars overseas, in yuan at home. */
  price: number
  /**
   * 0 if the sale had no bids, which `bidsType` in a search can filter on.
   */
  bids: number
  daysAgo: number
  platform: string
}

/** Grades with their price relative to an ungraded card. Repeated entries make a grade more frequent. */
const grades = [
  ['PSA 10', 3.2],
  ['RAW', 1],
  ['PSA 10', 3.4],
  ['PSA 9', 1.7],
  ['RAW', 1.1],
  ['BGS 9.5', 2.4],
  ['PSA 10', 3],
  ['PSA 9', 1.8],
  ['SGC 10', 2],
  ['BGS 10 BLACK LABEL', 9],
] as const
/**
 * The row is chosen by `Market`, so the order of the rows matters. Repeated names come up more
 * often.
 */
const platforms = [
  ['eBay', 'PWCC', 'eBay', 'Alt', 'Goldin', 'Fanatics Collect', 'Heritage Auctions', 'eBay'],
  ['ts', 'k', 'ts', '国内平台'],
] as const

/** 0: overseas. 1: at home. */
type Market = 0 | 1

/** Base price of an ungraded card, in dollars. */
const worthOf = (picture: number) => 5 * 10 ** (createSeries(picture, 11)() * 2.6)
/** Price level on a past day, relative to the base price. */
const priceLevelAt = (picture: number, daysAgo: number) => 1 + 0.35 * Math.sin((daysAgo + picture * 30) / 140)

/** Price on a past day, in dollars. */
export const worthAt = (picture: number, daysAgo: number, grade = 'RAW') =>
  worthOf(picture) * (grades.find(([name]) => name === grade)?.[1] ?? 1) * priceLevelAt(picture, daysAgo)

/**
 * Every call of `next` advances the series, so adding, removing or moving one changes the values
 * drawn after it.
 */
function createSales(picture: number, market: Market): Sale[] {
  const next = createSeries(picture, 31 + market)
  const { title, grade: shown } = cardOf(picture)
  // The title from `cardOf` includes that card's own grade. It is removed so that each sale can
  // add the grade it was given.
  const name = title.replace(shown, '').trim()
  // Some cards have only overseas sales.
  const count = market === 1 && picture % 10 === 3 ? 0 : 40 + Math.floor(next() * 50)
  const worth = worthOf(picture)
  let daysAgo = 0
  return Array.from({ length: count }, (_, n) => {
    // The age adds up from sale to sale, which makes the list newest first. The first 20 sales are
    // at most 5 days apart, so they fall within 100 days; later gaps reach 30 days.
    daysAgo += Math.ceil(next() * (n < 20 ? 5 : 30))
    // Every seventh picture uses only the first entry, so all its sales are PSA 10.
    const [grade, factor] = grades[Math.floor(next() * (picture % 7 === 0 ? 1 : grades.length))] ?? grades[0]
    // Adds up to 0.1 either way: a level of 1 becomes 0.9 to 1.1. The level stays above 0.5, so
    // prices are positive.
    const level = priceLevelAt(picture, daysAgo) + (next() - 0.5) * 0.2
    const dollars = worth * factor * level
    const places = platforms[market]
    return {
      id: `${market ? 'l' : 'o'}${picture}x${n}`,
      picture,
      title: grade === 'RAW' ? name : `${name} ${grade}`,
      grade,
      price: market ? Math.round(dollars * usdRate * 0.9) : Math.round(dollars * 100) / 100,
      bids: next() < 0.6 ? 1 + Math.floor(next() * 40) : 0,
      daysAgo,
      platform: places[Math.floor(next() * places.length)] ?? 'k',
    }
  })
}

/**
 * Keyed by market and picture, such as "1 42". Callers share the arrays, so sort copies of them,
 * as `toSorted` and `toReversed` do.
 */
const known = new Map<string, Sale[]>()

/** Newest first. */
export const salesOf = (picture: number, market: Market): Sale[] =>
  getOrCreate(known, `${market} ${picture}`, () => createSales(picture, market))

const allSales = (market: Market) => Array.from({ length: knownCards }, (_, picture) => salesOf(picture, market)).flat()

export const describeSale = ({ id, picture, title, price, bids, daysAgo, platform }: Sale, now: number): SoldTradeRecord => ({
  id: platform === 'ts' ? `ts${id}` : id,
  title,
  img: cardPicture(picture),
  price,
  bids,
  sold_date: timeText(now - daysAgo * day),
  platform,
})

export const dateOf = ({ daysAgo }: Sale, now: number) => timeText(now - daysAgo * day).slice(0, 10)

/**
 * Age is negated so that newer sales measure higher. For ages 3 and 10, -3 is above -10, and the
 * default descending order puts the 3-day-old sale first.
 */
function sortSales(sales: Sale[], { sortType = 'sold_date', ascSort = false }: Pick<TradeSearchBody, 'sortType' | 'ascSort'>) {
  const measure = (sale: Sale) => (sortType === 'price' ? sale.price : -sale.daysAgo)
  return sales.toSorted((a, b) => (measure(a) - measure(b)) * (ascSort ? 1 : -1))
}

export function searchSales(market: Market, body: Partial<TradeSearchBody>, now: number): Sale[] {
  const { keyword = '', priceZone: [low, high] = [0, -1], dateZone: [from, to] = [0, -1], bidsType, platform, sportId } = body
  // After a grading lookup the text also has the company's category and the grade, such as "BASKETBALL CARDS" and "KVT 9.5".
  const words = keyword.trim().replace(/\S+ CARDS\b(.*) \S+ [\d.]+$/, '$1')
  // A negative `most` means no upper limit, so the default zone [0, -1] accepts everything from 0
  // up.
  const isWithin = (value: number, least: number, most: number) => value >= least && (most < 0 || value <= most)
  // `dateZone` is in seconds, hence the division. `bidsType` 2 keeps sales with bids, any other
  // value except 0 those without.
  const found = allSales(market).filter(
    (sale) =>
      hasWords(sale.title, words) &&
      isWithin(sale.price, low, high) &&
      isWithin((now - sale.daysAgo * day) / 1000, from, to) &&
      (!bidsType || (bidsType === 2) === sale.bids > 0) &&
      (!platform || sale.platform.includes(platform)) &&
      (!sportId || cardOf(sale.picture).sportId === sportId),
  )
  return sortSales(found, body)
}

const periods: Record<HistoryPeriod | '全部', number> = {
  week: 7,
  month: 30,
  quarter: 91,
  half: 182,
  year: 365,
  '2year': 730,
  '': Infinity,
  全部: Infinity,
}

export function findSales(itemId: number, market: Market, { period = '', grade }: Pick<CardTradesQuery, 'period' | 'grade'>): Sale[] {
  const picture = pictureOfItem(itemId)
  // Compared with undefined because picture 0 is valid: id 300,001 gives 0 and 300,005 gives 4.
  if (picture === undefined) return []
  return salesOf(picture, market).filter((sale) => sale.daysAgo <= (periods[period] ?? Infinity) && (!grade || sale.grade === grade))
}

/**
 * An id that isn't a number becomes NaN, which `pictureOfItem` doesn't know, so the list is empty.
 */
export const listTrades = (query: CardTradesQuery) => sortSales(findSales(Number(query.id), query.isOversea ? 0 : 1, query), query)

/** Oldest first. */
export const priceHistory = (sales: Sale[], now: number): PriceHistoryPoint[] =>
  sales.toReversed().map((sale) => ({ tradeDate: dateOf(sale, now), closePrice: sale.price, highPrice: sale.price }))

/** Most frequent grades first. */
export function countGrades(itemId: number, market: Market): GradePopulation[] {
  const sold = findSales(itemId, market, {}).map(({ grade }) => grade)
  const numberOf = (grade: string) => sold.filter((other) => other === grade).length
  // Six sales of a grade for item 300,005 give 6 * 41 + 5 = 251. The added part is the same for
  // all grades of an item, so it doesn't affect their order.
  return [...new Set(sold)]
    .map((psaList) => ({ psaList, count: numberOf(psaList) * 41 + (itemId % 40) }))
    .toSorted((a, b) => b.count - a.count)
}
