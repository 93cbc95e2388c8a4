import { createHash } from 'node:crypto'
import { createSeries } from '../../art/cards/index'
import { cabinetApi } from '@/serve/cabinet'
import { homeApi, type CardPriceItem } from '@/serve/home'
import { collector, requireUser } from '../accounts'
import { answer, state, timeText, type Asked } from '../answer'
import { cardOf } from '../cards'
import { usdRate } from '../money'
import { cardPicture } from '../pictures'
import { sports } from '../sports'

// Cards of the catalogue, with the prices at which they were last sold: favourites, and what a photo shows.

const firstItem = 300_001
/** One for each picture that auctions and cabinets show. */
const size = 180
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

// Nothing here can read a photo. A picture of the seed tells its card; any other one gets a card too, always the same.

const guess = (photo: string | Uint8Array) => createHash('sha256').update(photo).digest().readUInt32BE() % size

const recognise = (address: string) => Number(/cards\/(\d+)/.exec(address)?.[1] ?? guess(address.replace(/\?.*/, '')))

answer(cabinetApi.getCardInfoByImg, ({ data }) => {
  const [front = ''] = data.url.split(',')
  const { sportId, player, year, brand, setName, cardSet, printNo, rookie, signed, patch } = cardOf(recognise(front))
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
  const best = guess(new Uint8Array(await data.image.arrayBuffer()))
  return [0, 1, 2, 3].map((next) => describeItem((best + next * 13) % size, now))
})
