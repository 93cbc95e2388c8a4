/*
 * Answers requests about card prices, favourites, text and photo search, and the choices of the
 * card editor. A card is a number n counted from 0, and its item id is firstItem + n; handlers
 * convert between the two, and describeItem turns the number into the entry that several lists
 * share. Sales belong to market 0, overseas, or market 1, at home. Paged lists of cards or sales
 * are cut first and described afterwards, so work is spent on one page. Photo searches go from a
 * URL to a stored picture to recogniseCard, which yields a card number. Favourites are the one
 * piece of state kept here.
 */
import { cardApi, type CardDetection } from '@/serve/card'
import { cabinetApi, type AttributeQuery } from '@/serve/cabinet'
import { homeApi, type CardPriceItem } from '@/serve/home'
import { collector, requireUser } from '../accounts'
import { answer, cutPage, fail, state, type ApiRequest } from '../answer'
import { cardOf, hasWords } from '../cards'
import { cardPicture, findPicture, keyOf } from '../pictures'
import { knownCards, recogniseCard } from '../recognition'
import {
  countGrades,
  dateOf,
  describeSale,
  findSales,
  firstItem,
  listTrades,
  pictureOfItem,
  priceHistory,
  salesOf,
  searchSales,
} from '../sales'
import { rememberWords } from '../searchWords'
import { checklistPlayers, sports } from '../sports'

// The price catalogue: cards with their last sales, favourites, search by photo.

function describeItem(n: number, ms: number): CardPriceItem {
  // The first sale of each market counts as its last one, so this depends on salesOf listing the
  // newest first. A market without sales leaves out its price and date fields altogether.
  const [last] = salesOf(n, 0)
  const [lastAtHome] = salesOf(n, 1)
  return {
    cardItemId: firstItem + n,
    id: firstItem + n,
    img: cardPicture(n),
    title: cardOf(n).title,
    ...(last && { lastSoldPrice: last.price, lastSoldDate: dateOf(last, ms) }),
    ...(lastAtHome && { localLastSoldPrice: lastAtHome.price, localLastSoldDate: dateOf(lastAtHome, ms) }),
  }
}

/** Favourite cards as "userId itemId", newest last. */
const favourites = state(() => new Set([3, 17, 40].map((n) => `${collector} ${firstItem + n}`)))

answer(homeApi.getCollection, (request) => {
  const { userId } = requireUser(request)
  // Splits "userId itemId" back into two numbers and keeps the pairs of this user. A Set remembers
  // insertion order, so reversing the pairs puts the newest favourite first.
  const mine = [...favourites].map((key) => key.split(' ').map(Number)).filter(([who]) => who === userId)
  return { itemsInfo: mine.reverse().map(([, item = firstItem]) => describeItem(item - firstItem, request.now)) }
})
answer(homeApi.addCollection, (request) => {
  // Adding a favourite again changes nothing, not even its place, because a Set keeps the first
  // insertion. The key must be spelled as in delCollection and getCardDetail, or they will not
  // find it.
  favourites.add(`${requireUser(request).userId} ${request.data.itemId}`)
})
answer(homeApi.delCollection, (request) => {
  favourites.delete(`${requireUser(request).userId} ${request.params.id}`)
})

// Details and sales of one card

/** The catalogue has its own sport ids. */
const catalogueSports: Record<string, number> = { Basketball: 1, Soccer: 2, Football: 4, Baseball: 5 }

answer(cardApi.getCardDetail, (request) => {
  const id = Number(request.params.cardId)
  // An id that belongs to no card ends the request here, before cardOf needs a picture number.
  const picture = pictureOfItem(id) ?? fail(500, '卡片不存在')
  const { title, sportId, player, year, brand, setName, cardSet, rookie, signed, patch } = cardOf(picture)
  // The sport goes from the card's sportId through its English name to the catalogue's own id; a
  // sport missing from that table gets 3. The favourite test reads request.userId without calling
  // requireUser, so this handler does not itself insist on a user.
  return {
    id,
    img: cardPicture(picture),
    title,
    sportId: catalogueSports[sports.find((sport) => sport.id === sportId)?.ename ?? ''] ?? 3,
    year: year.slice(0, 4),
    brand,
    setName,
    cardSet,
    cplayer: player?.cname,
    player: player?.name,
    rc: Number(rookie),
    auto: Number(signed),
    patch: Number(patch),
    isFavorite: favourites.has(`${request.userId} ${id}`),
  }
})
// Here isOversea is text and is compared with 'true', while getCardPrice below tests its isOverSea
// flag for truth. Both turn the answer into market 0 or 1.
answer(cardApi.getPsaList, ({ data: { id, isOversea } }) => ({ psaInfo: countGrades(Number(id), isOversea === 'true' ? 0 : 1) }))
answer(cardApi.getCardPrice, ({ data: { id, isOverSea, period, grade }, now }) => ({
  tradeInfo: priceHistory(findSales(id, isOverSea ? 0 : 1, { period, grade }), now),
}))
answer(cardApi.getTradeDetail, ({ data, now }) => ({ tradeInfo: cutPage(listTrades(data), data).map((sale) => describeSale(sale, now)) }))

// The three report handlers check the user and store nothing; void makes them return no data.
answer(cardApi.errReport, (request) => void requireUser(request))
answer(cardApi.errReportDetailTrade, (request) => void requireUser(request))
answer(cardApi.toErrTradeReport, (request) => void requireUser(request))

// Text search for sales and cards

for (const [market, search] of [cardApi.getSearchOverseaTradeResult, cardApi.getSearchLocalTradeResult].entries()) {
  // entries() pairs each endpoint with its index, and that index doubles as the market: overseas
  // is listed first and gets 0. The comparison narrows the plain number to the type 0 | 1.
  answer(search, (request) => {
    rememberWords(request, request.data)
    return cutPage(searchSales(market === 0 ? 0 : 1, request.data, request.now), request.data).map((sale) =>
      describeSale(sale, request.now),
    )
  })
}
answer(cardApi.getSearchResult, (request) => {
  const { keyword = '', sportId } = request.data
  rememberWords(request, request.data)
  // The index n is the card number, so a match returns n itself and a miss returns an empty array
  // that flatMap drops. Card 0 survives this, which a filter on truth would lose. Without a
  // sportId all sports match. The id is compared with the card's own sportId, not with the numbers
  // of catalogueSports.
  const found = known.flatMap((card, n) => (hasWords(card.title, keyword.trim()) && (!sportId || card.sportId === sportId) ? n : []))
  return cutPage(found, request.data).map((n) => describeItem(n, request.now))
})

answer(homeApi.getHomeInfo, ({ data, now }) => {
  // The home page recommends from cards 0 to 44, and paging ends after them.
  const numbers = Array.from({ length: 45 }, (_, n) => n)
  return { recommendGoodses: cutPage(numbers, data).map((n) => describeItem(n, now)) }
})

// Search by photo

/** Always reports one card that fills almost the whole photo. */
answer(cardApi.getCardDetectionByImg, (): CardDetection[] => [{ bbox: [0.02, 0.02, 0.98, 0.98] }])

/** Returns three cards for a photo, the best match first. */
async function findAlike(url: string) {
  // Separates the picture's address from its processing instructions: "a.jpg?x-oss-process=crop"
  // gives "a.jpg" and "crop". Without the marker, process is undefined and the whole URL is the
  // address.
  const [address = '', process] = url.split('?x-oss-process=')
  const photo = await findPicture(keyOf(address), process)
  const best = await recogniseCard(photo?.bytes ?? fail(500, '图片无法识别'))
  // The two runners-up are simply 13 and 26 numbers further on, wrapping at the end: if best is
  // knownCards - 1, they are 12 and 25. The three differ as long as knownCards is above 26.
  return [0, 13, 26].map((next) => (best + next) % knownCards)
}

answer(cabinetApi.getCardTradeInfoByImg, async ({ data: { url, weightColor = 1, locationType = 'domestic' }, now }) => {
  // Sales are joined card by card in order of match, not by date, and cut to 45. Reversing comes
  // after the cut, so weightColor 0 shows the same sales in the opposite order.
  const alike = (await findAlike(url)).flatMap((n) => salesOf(n, locationType === 'oversea' ? 0 : 1)).slice(0, 45)
  return (weightColor === 0 ? alike.toReversed() : alike).map((sale) => describeSale(sale, now))
})

answer(cardApi.getCheckListImageSearch, async ({ data }) => ({
  list: (await findAlike(data.img)).map((n) => {
    // Unlike getCardDetail, this answer passes rookie, signed and patch on as they are, without
    // turning them into numbers.
    const { title, brand, setName, printNo, rookie, signed, patch } = cardOf(n)
    return { id: firstItem + n, img: cardPicture(n), title, brand, setName, printNum: printNo, rc: rookie, auto: signed, patch }
  }),
}))

/** Recognises the card in the first photo. `url`: URLs joined by commas. */
async function recognise(url: string) {
  // Further photos in the list are ignored, and an empty text gives an empty address rather than
  // undefined.
  const [front = ''] = url.split(',')
  const photo = await findPicture(keyOf(front))
  return cardOf(await recogniseCard(photo?.bytes ?? fail(500, '图片无法识别')))
}

answer(cabinetApi.getCardInfoByImg, async ({ data }) => {
  // The editor gets the sport by its English name here, not as an id.
  const { sportId, player, year, brand, setName, cardSet, printNo, rookie, signed, patch } = await recognise(data.url)
  return {
    sport: sports.find(({ id }) => id === sportId)?.ename,
    year: year.slice(0, 4),
    brand,
    setName,
    cardSet,
    printNoS: printNo,
    player: player?.name,
    rc: Number(rookie),
    auto: Number(signed),
    patch: Number(patch),
  }
})

/** The photo search, in reality a separate service outside the backend. */
answer({ method: 'POST', path: '/image-search' }, async ({ data, now }: ApiRequest) => {
  // A request without an uploaded file gets an empty list instead of an error.
  if (!(data.image instanceof File)) return []
  const best = await recogniseCard(new Uint8Array(await data.image.arrayBuffer()))
  return [0, 1, 2, 3].map((next) => describeItem((best + next * 13) % knownCards, now))
})

// Choices for the card editor

type AttributeSearch = Partial<Record<keyof AttributeQuery, string>>

/** Filters rows by sport, and by a text within their name. */
function findNames<Row extends { sportId: number }>(
  rows: Row[],
  { keywords = '', sportId = '' }: AttributeSearch,
  nameOf: (row: Row) => string,
) {
  // Empty parts must go before Number, which would turn them into sport 0: "1,,3" gives 1 and 3.
  // An empty text gives no ids, and then every sport passes. Empty keywords match every name.
  const sportIds = sportId.split(',').filter(Boolean).map(Number)
  return rows.filter(
    (row) => (!sportIds.length || sportIds.includes(row.sportId)) && nameOf(row).toLowerCase().includes(keywords.trim().toLowerCase()),
  )
}

/**
 * Built once on loading, with each card at the index of its own number; getSearchResult relies on
 * that. It may stand below that handler because the handler reads it when a request comes, not
 * while the module loads.
 */
const known = Array.from({ length: knownCards }, (_, n) => cardOf(n))
/**
 * Many cards share a set, so names are made unique and sorted before the page is cut; otherwise a
 * page could repeat names of an earlier one.
 */
const listTexts = (field: 'setName' | 'cardSet', data: AttributeSearch) => ({
  name: cutPage([...new Set(findNames(known, data, (card) => card[field]).map((card) => card[field]))].sort(), data),
})

answer(cabinetApi.getSetName, ({ data }) => listTexts('setName', data))
answer(cabinetApi.getCardSet, ({ data }) => listTexts('cardSet', data))
const teamCities = [
  ['海港城', 'Harbour City'],
  ['云岭', 'Cloudridge'],
  ['北湾', 'North Bay'],
  ['赤原', 'Redplain'],
  ['石桥', 'Stonebridge'],
] as const
const teamNames = [
  ['信天翁', 'Albatrosses'],
  ['灰狐', 'Grey Foxes'],
  ['引航员', 'Pilots'],
  ['铁匠', 'Smiths'],
] as const
/**
 * Combines five cities with four names. City 2 and name 3 give id 701 + 20 + 3 = 724, sport 1 + 5
 * % 5 = 1 and "North Bay Smiths". Ids stay unique while there are at most ten names.
 */
const teams = teamCities.flatMap(([ccity, city], n) =>
  teamNames.map(([cname, name], m) => ({
    id: 701 + n * 10 + m,
    cname: ccity + cname,
    name: `${city} ${name}`,
    sportId: 1 + ((n + m) % 5),
  })),
)

// Both languages are joined into the searched text, so a keyword may be Chinese or English.
answer(cabinetApi.getTeam, ({ data }) => ({
  teams: cutPage(
    findNames(teams, data, ({ cname, name }) => `${cname} ${name}`),
    data,
  ),
}))
answer(cabinetApi.getPlayer, ({ data }) => ({
  players: cutPage(
    findNames(checklistPlayers, data, ({ cname, name }) => `${cname} ${name}`),
    data,
  ),
}))
