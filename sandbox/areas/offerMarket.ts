import type { CabinetCard } from '@/serve/cabinet'
import { orderApi, type MyOfferItem, type OfferListing, type OfferSearchBody } from '@/serve/order'
import { collector, requireUser, seller } from '../accounts'
import { answer, cutPage, now, timeText } from '../answer'
import { cards } from '../cabinets'
import { fits, hasWords } from '../cards'
import { isFavourite } from '../favourites'

// Lists of cards that take offers, and of the offers that somebody has received or made.

const hour = 3_600_000

const listed = () => [...cards.values()].filter(({ type, status, offerId }) => type === 7 && status === 1 && offerId)

const describe = (card: CabinetCard, viewer: number): OfferListing => ({
  offerId: Number(card.offerId),
  cabinetId: card.cabinetId,
  itemOwnerId: card.userId,
  title: card.title,
  imgs: card.imgs,
  rmbPrice: card.rmbPrice,
  listFlag: 1,
  orderStatus: 0,
  bidCnt: Number(card.offerId) % 5,
  expirationAt: timeText(now() + (card.onLineDay ?? 30) * 24 * hour),
  isFavorite: isFavourite(viewer, card.cabinetId),
  wareHousingId: card.wareCabinetId,
})

function isWanted(card: CabinetCard, { orderStatus, itemOwnerId, keyword, priceMin = 0, priceMax = Infinity, sportId, sign, rc, isGrade }: Partial<OfferSearchBody>) {
  const { title = '', userId, rmbPrice = 0, auto, grade } = card
  return (
    orderStatus === '0' &&
    (!itemOwnerId || userId === itemOwnerId) &&
    (!keyword?.length || keyword.some((words) => hasWords(title, words))) &&
    rmbPrice >= priceMin &&
    rmbPrice <= priceMax &&
    (!sportId || sportId.split(',').includes(String(card.sportId))) &&
    fits(sign, Boolean(auto)) &&
    fits(rc, Boolean(card.rc)) &&
    fits(isGrade, Boolean(grade))
  )
}

const measures = {
  bid_cnt: ({ bidCnt = 0 }: OfferListing) => bidCnt,
  expiration_at: ({ expirationAt = '' }: OfferListing) => Date.parse(expirationAt),
  create_at: ({ offerId }: OfferListing) => offerId,
  rmb_price: ({ rmbPrice = 0 }: OfferListing) => rmbPrice,
}

answer(orderApi.searchQuoteBidorderItem, ({ data, userId }) => {
  const found = listed().filter((card) => isWanted(card, data)).map((card) => describe(card, userId))
  const measure = data.sortType && measures[data.sortType]
  const sorted = measure ? found.toSorted((a, b) => (measure(a) - measure(b)) * (data.ascSort === 'asc' ? 1 : -1)) : found
  return { item: cutPage(sorted, data), total: found.length }
})

/** How threads can stand, one after the other. */
const stages: Partial<MyOfferItem>[] = [
  {},
  { ownerResponse: { offerPrice: 95, offerStatus: 1, offerCreatedAt: timeText(now() - hour) } },
  { ownerResponse: { offerStatus: 3, offerCreatedAt: timeText(now() - hour) } },
  { offerStatus: 2, orderStatus: 1 },
  { offerCreatedAt: timeText(now() - 30 * hour) },
]

const listThreads = (found: CabinetCard[], buyer: (card: CabinetCard) => number, { keywords = '' }: { keywords?: string }): MyOfferItem[] =>
  found
    .filter(({ title = '' }) => hasWords(title, keywords))
    .map((card, i) => ({
      ...describe(card, 0),
      auctionOfferId: Number(card.offerId),
      offerUserId: buyer(card),
      offerCreatedAt: timeText(now() - 2 * hour),
      offerPrice: 80,
      bidCnt: 1 + (i % 3),
      ...stages[i % stages.length],
    }))

answer(orderApi.myGetQuoteList, (asked) => {
  const { userId } = requireUser(asked)
  return { items: cutPage(listThreads(listed().filter((card) => card.userId === userId), () => (userId === seller ? collector : seller), asked.data), asked.data) }
})
answer(orderApi.mySendQuoteList, (asked) => {
  const { userId } = requireUser(asked)
  return { items: cutPage(listThreads(listed().filter((card) => card.userId !== userId), () => userId, asked.data), asked.data) }
})
