import { createSeries } from '../../art/cards/index'
import { cabinetApi, type AttributeQuery } from '@/serve/cabinet'
import { homeApi, type CardPriceItem } from '@/serve/home'
import { collector, requireUser } from '../accounts'
import { answer, cutPage, fail, state, timeText, type Asked } from '../answer'
import { cardOf } from '../cards'
import { usdRate } from '../money'
import { cardPicture, findPicture, keyOf } from '../pictures'
import { knownCards, recogniseCard } from '../recognition'
import { players, sports } from '../sports'

// Cards of the catalogue, with the prices at which they were last sold: favourites, and what a photo shows.

const firstItem = 300_001
const day = 86_400_000

function describeItem(n: number, ms: number): CardPriceItem {
  const random = createSeries(n, 11)
  const price = Math.round(5 * 10 ** (random() * 2.6))
  const soldAgo = () => timeText(ms - Math.ceil(random() * 90) * day).slice(0, 10)
  return {
    cardItemId: firstItem + n,
    id: firstItem + n,
    img: cardPicture(n),
    title: cardOf(n).title,
    lastSoldPrice: price,
    lastSoldDate: soldAgo(),
    // Some are known from abroad only.
    ...(n % 5 && { localLastSoldPrice: Math.round(price * usdRate * 0.9), localLastSoldDate: soldAgo() }),
  }
}

/** As "user item", the newest last. */
const favourites = state(() => new Set([3, 17, 40].map((n) => `${collector} ${firstItem + n}`)))

answer(homeApi.getCollection, (asked) => {
  const { userId } = requireUser(asked)
  const mine = [...favourites].map((key) => key.split(' ').map(Number)).filter(([who]) => who === userId)
  return { itemsInfo: mine.reverse().map(([, item = firstItem]) => describeItem(item - firstItem, asked.now)) }
})
answer(homeApi.addCollection, (asked) => {
  favourites.add(`${requireUser(asked).userId} ${asked.data.itemId}`)
})
answer(homeApi.delCollection, (asked) => {
  favourites.delete(`${requireUser(asked).userId} ${asked.params.id}`)
})

// What a photo shows.

/** A list of addresses, joined by commas. */
async function recognise(url: string) {
  const [front = ''] = url.split(',')
  const photo = await findPicture(keyOf(front))
  return cardOf(await recogniseCard(photo?.bytes ?? fail(500, '图片无法识别')))
}

answer(cabinetApi.getCardInfoByImg, async ({ data }) => {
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

/** The photo search is a service of its own, outside the backend. */
answer({ method: 'POST', path: '/image-search' }, async ({ data, now }: Asked) => {
  if (!(data.image instanceof File)) return []
  const best = await recogniseCard(new Uint8Array(await data.image.arrayBuffer()))
  return [0, 1, 2, 3].map((next) => describeItem((best + next * 13) % knownCards, now))
})

// What describes cards, as the editor offers it.

type Asking = Partial<Record<keyof AttributeQuery, string>>

/** In the sports asked for, with the text somewhere in it. */
function findNames<Row extends { sportId: number }>(rows: Row[], { keywords = '', sportId = '' }: Asking, nameOf: (row: Row) => string) {
  const sportIds = sportId.split(',').filter(Boolean).map(Number)
  return rows.filter((row) => (!sportIds.length || sportIds.includes(row.sportId)) && nameOf(row).toLowerCase().includes(keywords.trim().toLowerCase()))
}

const known = Array.from({ length: knownCards }, (_, n) => cardOf(n))
const listTexts = (field: 'setName' | 'cardSet', data: Asking) => ({
  name: cutPage([...new Set(findNames(known, data, (card) => card[field]).map((card) => card[field]))].sort(), data),
})

answer(cabinetApi.getSetName, ({ data }) => listTexts('setName', data))
answer(cabinetApi.getCardSet, ({ data }) => listTexts('cardSet', data))
answer(cabinetApi.getPlayer, ({ data }) => ({ players: cutPage(findNames(players, data, ({ cname, name }) => `${cname} ${name}`), data) }))
