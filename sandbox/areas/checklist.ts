/*
 * Serves the checklist: filtered cards, their price index, trade lists, valuations and players.
 * The cards are built once on loading, and handlers pick from them with findCards, or with
 * findCard for a single id. tradesOf then joins the sales of the wanted markets and gives each a
 * price in yuan, so that home and overseas sales can be compared and sorted together. Lists are
 * filtered and sorted in full before cutPage takes a page. Index and valuation curves are computed
 * from worthAt with sine waves added, so the same card and day give the same shape.
 */
import { describeCard } from '../../art/cards/index'
import { cabinetApi, type CardValuationPoint, type ChecklistFacetQuery, type ChecklistFilters, type TradeScope } from '@/serve/cabinet'
import { cardApi } from '@/serve/card'
import { requireUser } from '../accounts'
import { answer, cutPage, fail, getOrCreate, timeText } from '../answer'
import { auctions, isOutside, isRunning } from '../auctions'
import { cardOf } from '../cards'
import { usdRate } from '../money'
import { cardPicture } from '../pictures'
import { knownCards } from '../recognition'
import { dateOf, describeSale, firstItem, pictureOfItem, salesOf, worthAt, type Sale } from '../sales'
import { checklistPlayers, sports } from '../sports'

// Cards of the checklist, with their prices at home and overseas.

const day = 86_400_000

/**
 * A Map keeps its keys in the order they first appear, so the order of the rows decides the order
 * of the groups. getTradeHistory and getInitPlayers depend on this.
 */
function groupBy<Row>(rows: Row[], keyOf: (row: Row) => string) {
  const groups = new Map<string, Row[]>()
  for (const row of rows) getOrCreate(groups, keyOf(row), () => []).push(row)
  return groups
}

const cards = Array.from({ length: knownCards }, (_, picture) => {
  const card = cardOf(picture)
  const { number } = describeCard(picture)
  // The fields after the spread replace those of the card: the title loses its grade, since a
  // checklist entry stands for all grades, and the year is cut to four characters. A print number
  // that is missing or not numeric becomes printRun 0.
  return {
    ...card,
    picture,
    id: firstItem + picture,
    title: card.title.replace(card.grade, '').trim(),
    year: card.year.slice(0, 4),
    number,
    printRun: Number(card.printNo) || 0,
  }
})
type ChecklistCard = (typeof cards)[number]

/**
 * Each test declares its own type for the wanted value; never as the common parameter type lets
 * them share one table, and findCards casts to match. rc, auto and patch do not look at the value:
 * their presence alone asks for such cards. Year and card number are compared as text because a
 * request may send numbers.
 */
const filters: Record<keyof ChecklistFilters, (card: ChecklistCard, wanted: never) => boolean> = {
  sportId: ({ sportId }, wanted: number) => sportId === wanted,
  rc: ({ rookie }) => rookie,
  auto: ({ signed }) => signed,
  patch: ({ patch }) => patch,
  player: ({ player }, wanted: string) => player?.name === wanted,
  brand: ({ brand }, wanted: string) => brand === wanted,
  year: ({ year }, wanted: string) => year === String(wanted),
  setName: ({ setName }, wanted: string) => setName === wanted,
  cardNum: ({ number }, wanted: string) => number === String(wanted),
  printNum: ({ printRun }, wanted: number) => printRun === wanted,
}
/**
 * Lets handlers pass their remaining request data whole: names without a filter, such as page
 * fields, are ignored by findCards.
 */
const isFilter = (name: string): name is keyof ChecklistFilters => name in filters

function findCards(wanted: Partial<ChecklistFilters>, without?: string) {
  // Only undefined switches a filter off, so printNum 0 still selects cards without a print run.
  // With no active filter, every() is true and all cards are returned.
  const active = Object.entries(wanted).filter(([name, value]) => isFilter(name) && name !== without && value !== undefined)
  return cards.filter((card) => active.every(([name, value]) => isFilter(name) && filters[name](card, value as never)))
}

/**
 * Overseas stands first in the pair, which also decides ties between sales of the same day in
 * tradesOf.
 */
const marketsOf = (scope: TradeScope = 'global') =>
  scope === 'cn' ? ([1] as const) : scope === 'overseas' ? ([0] as const) : ([0, 1] as const)
/**
 * Overseas prices are in dollars and are converted; home prices are in yuan already.
 */
const inYuan = (sale: Sale, market: 0 | 1) => (market === 0 ? sale.price * usdRate : sale.price)
const cents = (value: number) => Math.round(value * 100) / 100

/** Newest first. */
function tradesOf(picture: number, scope?: TradeScope) {
  const trades = marketsOf(scope).flatMap((market) =>
    salesOf(picture, market).map((sale) => ({ sale, market, yuan: inYuan(sale, market) })),
  )
  return trades.toSorted((a, b) => a.sale.daysAgo - b.sale.daysAgo)
}

/**
 * Longest age in days of a sale that still counts. Infinity lets every sale through the same
 * comparison.
 */
const timeScopeDays = { week: 7, month: 30, quarter: 90, half: 180, year: 365, '2year': 730, all: Infinity }

// Filters and index

const facetFields = { brand: 'brand', year: 'year', set_name: 'setName' } as const
const facetsOf = (values: (string | number)[]) => [...new Set(values)].map((key) => ({ key }))

answer(cabinetApi.getCheckList, ({ data }) => {
  const { aggExcludeField, ...wanted }: Partial<ChecklistFacetQuery> = data
  const without = aggExcludeField && facetFields[aggExcludeField]
  // The excluded field is listed as if it had no filter, so the user can still switch to another
  // value. With brand A and year 2020 chosen and brand excluded, brands shows all brands of 2020,
  // while years and the total still obey both choices.
  const valuesOf = (field: 'brand' | 'year' | 'setName' | 'number' | 'printRun') =>
    facetsOf(findCards(wanted, field === without ? field : undefined).map((card) => card[field]))
  return {
    total: findCards(wanted).length,
    brands: valuesOf('brand'),
    years: valuesOf('year'),
    setNames: valuesOf('setName'),
    cardNums: valuesOf('number'),
    printNums: valuesOf('printRun'),
  }
})

const maxPoints = 90
const fullHistoryDays = 1400

answer(cabinetApi.getCheckListIndex, ({ data: { lastDayCount = 90, marketType, ...wanted }, now }) => {
  const found = findCards(wanted)
  // Zero or a negative count asks for the full history.
  const days = lastDayCount > 0 ? lastDayCount : fullHistoryDays
  // Widens the step so that at most 90 points are drawn. For 90 days the step is 1; for 365 it is
  // ceil(4.06) = 5, giving 73 points from 360 days ago to today.
  const step = Math.ceil(days / maxPoints)
  // Reversed to run from the oldest day to today. Without cards there must be no points, because
  // the mean below divides by the number of cards.
  const points = found.length ? Array.from({ length: Math.ceil(days / step) }, (_, n) => n * step).toReversed() : []
  const scope = marketType === 1 ? 'cn' : marketType === 2 ? 'overseas' : 'global'
  return {
    totalCheckList: found.length,
    totalTradeCount: found.flatMap(({ picture }) => tradesOf(picture, scope)).filter(({ sale }) => sale.daysAgo <= days).length,
    index_data: points.map((daysAgo) => {
      // Mean worth of the found cards on that day. Each is moved by up to 8 percent on a wave
      // shifted by its picture number, so that the cards do not all rise and fall together.
      const dollars =
        found.reduce((sum, { picture }) => sum + worthAt(picture, daysAgo) * (1 + 0.08 * Math.sin(daysAgo / 7 + picture)), 0) / found.length
      // The home price stays between 85 and 95 percent of the overseas one. marketType affects the
      // trade count above, not these curves.
      const [overseas, domestic] = [dollars * usdRate, dollars * usdRate * (0.9 + 0.05 * Math.sin(daysAgo / 60))]
      return {
        date: timeText(now - daysAgo * day).slice(0, 10),
        global: cents((overseas + domestic) / 2),
        domestic: cents(domestic),
        overseas: cents(overseas),
        validCardNum: found.length,
      }
    }),
  }
})

// Lists

const sorted = <Row>(rows: Row[], measure: ((row: Row) => number) | undefined, up: boolean) =>
  measure ? rows.toSorted((a, b) => (measure(a) - measure(b)) * (up ? 1 : -1)) : rows

answer(cabinetApi.getChecklistList, ({ data, now }) => {
  const { tradeScope, timeScope = 'quarter', sortField, orderType, minPrice = 0, maxPrice = Infinity, ...wanted } = data
  const rows = findCards(wanted).flatMap(({ picture, id, title }) => {
    // Trades are newest first and limited to the period, so the first is the latest and their
    // number is the volume.
    const trades = tradesOf(picture, tradeScope).filter(({ sale }) => sale.daysAgo <= timeScopeDays[timeScope])
    const [last] = trades
    // The price change compares sales of the same grade, as a graded and a raw copy differ in
    // price for other reasons. The earlier sale must also lie within the period and the chosen
    // markets.
    const before = trades.find(({ sale }) => sale !== last?.sale && sale.grade === last?.sale.grade)
    // A card without a trade in the period is left out, and the price limits apply to its latest
    // price in yuan.
    if (!last || last.yuan < minPrice || last.yuan > maxPrice) return []
    // From 100 to 110 yuan gives a change of 10 and 10 percent. With no earlier sale both are 0.
    const priceDelta = before ? cents(last.yuan - before.yuan) : 0
    return {
      id,
      imgOss: cardPicture(picture),
      title,
      tradePosition: last.market,
      latestPrice: cents(last.yuan),
      ...(last.market === 0 && { latestPriceRaw: last.sale.price }),
      priceDelta,
      priceDeltaPercent: before ? cents((priceDelta / before.yuan) * 100) : 0,
      totalVolume: trades.length,
      latestTradeDate: dateOf(last.sale, now),
    }
  })
  const measures = {
    price: (row: (typeof rows)[0]) => row.latestPrice,
    soldTime: (row: (typeof rows)[0]) => Date.parse(row.latestTradeDate),
    soldCount: (row: (typeof rows)[0]) => row.totalVolume,
  }
  // Without a sortField the cards keep their checklist order. Any orderType other than 'asc' sorts
  // downwards.
  return { list: cutPage(sorted(rows, sortField && measures[sortField], orderType === 'asc'), data) }
})

answer(cabinetApi.geMarketOpportunity, ({ data, now }) => {
  const { sortField, orderType, ...wanted } = data
  const rows = findCards(wanted).flatMap(({ picture, id, title }) => {
    // Ungraded sales are compared, and a card needs one in both markets to appear.
    const abroad = salesOf(picture, 0).find(({ grade }) => grade === 'RAW')
    const atHome = salesOf(picture, 1).find(({ grade }) => grade === 'RAW')
    if (!abroad || !atHome) return []
    const [overseasPrice, localPrice] = [cents(abroad.price * usdRate), atHome.price]
    // Positive when the card is dearer overseas. The percentage is taken from the cheaper side:
    // 150 overseas against 100 at home gives 50, and the reverse gives -50.
    const priceDiff = cents(overseasPrice - localPrice)
    // Links the card to a running auction of the same picture, if there is one for which isOutside
    // is false.
    const auction = [...auctions.values()].find((one) => one.picture === picture && isRunning(one, now) && !isOutside(one))
    return {
      id,
      imgOss: cardPicture(picture),
      title,
      priceDiffPercent: cents((priceDiff / Math.min(overseasPrice, localPrice)) * 100),
      localPrice,
      overseasPrice,
      overseasPriceUsd: abroad.price,
      priceDiff,
      ...(picture % 3 !== 1 && { ebayItemId: String(326_000_000_000 + picture * 7919) }),
      ...(auction && { auctionItemId: auction.auctionItemId }),
    }
  })
  const measures = {
    // Sorts by the size of the gap, whichever market is dearer.
    priceDiff: (row: (typeof rows)[0]) => Math.abs(row.priceDiff),
    cost: (row: (typeof rows)[0]) => Math.min(row.localPrice, row.overseasPrice),
  }
  return { list: cutPage(sorted(rows, sortField && measures[sortField], orderType === 'asc'), data) }
})

// One card

const findCard = (id: unknown) => cards.find((card) => card.picture === pictureOfItem(Number(id))) ?? fail(500, '图鉴不存在')

answer(cabinetApi.getCheckListDetail, ({ params }) => {
  // An id without a card makes pictureOfItem's result match nothing, so findCard fails instead of
  // returning undefined.
  const { picture, title, player, year, brand, setName, printRun, cardSet, sportId } = findCard(params.tempId)
  const trades = tradesOf(picture)
  // The view count is made up from the picture number and thus stays the same between requests:
  // picture 10 gives 320 + 9770 % 9000 = 1090. Grades are in descending text order, which puts RAW
  // ahead of PSA.
  return {
    imgOss: cardPicture(picture),
    title,
    soldCount: trades.length,
    viewCount: 320 + ((picture * 977) % 9000),
    grades: [...new Set(trades.map(({ sale }) => sale.grade))].toSorted().toReversed(),
    player: player && `${player.cname} ${player.name}`,
    year,
    brand,
    setName,
    printNum: printRun,
    cardSet,
    cteam: ['潮汐', '北港', '山猫', '赤岩'][picture % 4],
    sportId,
  }
})

const valuedDays = 90
/** Number of days that each value is averaged over, by `daysMode`. */
const averagedDays: Record<string, number> = { 1: 1, 2: 7, 3: 30 }

answer(cabinetApi.getCardValue, ({ data: { tempId, daysMode = '1', grade = 'RAW' }, now }) => {
  const { picture } = findCard(tempId)
  // Two waves move the value by at most 7 percent. Different phases keep the home and overseas
  // curves from running in parallel.
  const wobble = (daysAgo: number, phase: number) =>
    1 + 0.05 * Math.sin(daysAgo / 5 + picture + phase) + 0.02 * Math.sin(daysAgo * 1.3 + phase)
  const valueAt = (daysAgo: number, phase: number) => {
    // Averages the day itself and the days before it, so mode 2 covers daysAgo to daysAgo + 6. An
    // unknown mode uses the single day.
    const days = Array.from({ length: averagedDays[daysMode] ?? 1 }, (_, n) => daysAgo + n)
    return days.reduce((sum, one) => sum + worthAt(picture, one, grade) * wobble(one, phase), 0) / days.length
  }
  const dailyValuation = Array.from({ length: valuedDays }, (_, n): CardValuationPoint => {
    const daysAgo = valuedDays - 1 - n
    // The two curves differ in currency: domestic is converted to yuan at 90 percent, while
    // overseas stays in dollars.
    return {
      date: timeText(now - daysAgo * day).slice(0, 10),
      domestic: cents(valueAt(daysAgo, 2) * usdRate * 0.9),
      overseas: cents(valueAt(daysAgo, 0)),
    }
  })
  return { dailyValuation }
})

answer(cabinetApi.getTradeHistory, ({ data: { tempId }, now }) => {
  const trades = tradesOf(findCard(tempId).picture, 'cn')
  const prices = trades.map(({ yuan }) => yuan)
  // Trades come newest first; reversing them makes the months run from oldest to newest. The key
  // is the first day of the month.
  const byMonth = groupBy(trades.toReversed(), ({ sale }) => `${dateOf(sale, now).slice(0, 7)}-01`)
  const meanOf = (values: number[]) => cents(values.reduce((sum, value) => sum + value, 0) / values.length)
  // Without prices the mean would divide by zero and Math.min would give Infinity, so just the
  // count is sent.
  return {
    statistics: prices.length
      ? { totalTrades: prices.length, avgPrice: meanOf(prices), minPrice: Math.min(...prices), maxPrice: Math.max(...prices) }
      : { totalTrades: 0 },
    trades: [...byMonth].map(([date, sold]) => ({ date, avgPrice: meanOf(sold.map(({ yuan }) => yuan)) })),
  }
})

answer(cabinetApi.getTradeData, ({ data, now }) => {
  const { cardSetItemId, tradeScope, grade, sortField, orderType } = data
  const trades = tradesOf(findCard(cardSetItemId).picture, tradeScope).filter(({ sale }) => !grade || sale.grade === grade)
  // The age is negated so that a larger value means a later sale, and 'asc' starts with the
  // oldest.
  const measures = { price: (trade: (typeof trades)[0]) => trade.yuan, endTime: (trade: (typeof trades)[0]) => -trade.sale.daysAgo }
  return {
    tradeList: cutPage(sorted(trades, sortField && measures[sortField], orderType === 'asc'), data).map(({ sale, market }) => ({
      ...describeSale(sale, now),
      tradeId: sale.id,
      cardsetItemID: cardSetItemId,
      tradePosition: market,
    })),
  }
})

answer(cabinetApi.pushErrReport, (request) => {
  requireUser(request)
  // Called for its failure on an unknown card; the report itself is not stored.
  findCard(request.data.cardSetItemId)
})

// Players

const playersPerPage = 20
/**
 * Sorting by name also puts the letter groups of getInitPlayers in alphabetical order. A missing
 * sportId becomes NaN and matches no player.
 */
const playersOf = (sportId: unknown, letter?: string) =>
  checklistPlayers
    .filter((player) => player.sportId === Number(sportId) && (!letter || player.name.startsWith(letter)))
    .toSorted((a, b) => a.name.localeCompare(b.name, 'en'))

// Takes players with a picture, in their listed order. A missing or zero limit means 20.
answer(cabinetApi.getHotTopPlayers, ({ data: { sportId, limit } }) =>
  checklistPlayers.filter((player) => player.sportId === Number(sportId) && player.img).slice(0, Number(limit) || playersPerPage),
)
answer(cabinetApi.getInitPlayers, ({ data: { sportId } }) =>
  [...groupBy(playersOf(sportId), ({ name }) => name.slice(0, 1))].map(([letter, players]) => ({
    letter,
    players: players.slice(0, playersPerPage),
  })),
)
// Pages through the same sorted list from which getInitPlayers shows the first 20 of each letter.
answer(cabinetApi.getMorePlayers, ({ data }) => cutPage(playersOf(data.sportId, data.initialLetter), data))

// The older view of the checklist, level by level

answer(cardApi.getSportIllustrated, ({ data }) => {
  // An undefined year must stay undefined: as the text "undefined" it would become a filter that
  // matches no card.
  const found = findCards({ ...data, year: data.year === undefined ? undefined : String(data.year) })
  const count = (values: string[]) => [...groupBy(values, (value) => value)].map(([label, same]) => ({ label, value: same.length }))
  // At the top level, sports without matching cards are dropped.
  if (!data.sportId)
    return sports
      .map(({ id }) => ({ sportId: id, value: found.filter((card) => card.sportId === id).length }))
      .filter(({ value }) => value > 0)
  // Groups by the level below the deepest choice: a sport leads to years, a year to brands, a
  // brand to sets and a set to its card sets. The deepest choice is tested first, since the upper
  // ones are normally still present.
  return count(found.map((card) => (data.setName ? card.cardSet : data.brand ? card.setName : data.year ? card.brand : card.year)))
})
