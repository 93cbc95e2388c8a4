import { cabinetApi, type CabinetSearchBody } from '@/serve/cabinet'
import { cardApi } from '@/serve/card'
import { homeApi } from '@/serve/home'
import { orderApi } from '@/serve/order'
import { CardAccess, CardStatus, CardType, freeCards } from '@/serve/records/cabinet'
import { toFen } from '@/utils/money'
import { requireUser } from '../accounts'
import { answer, cutPage, fail, nextId, type Asked } from '../answer'
import { findAuctionedCard } from '../auctions'
import { addCard, canSee, cards, cardsOf, changeCard, describeCard, findCards, findOwnCard, unlisted } from '../cabinets'
import { findUngiven } from '../gifts'
import { findListedCard, openListing } from '../listings'
import { balanceOf } from '../money'
import { describePerson } from '../people'

// The cards in the users' cabinets.

answer(cabinetApi.getCardLibraryDetail, ({ data, userId }) => {
  const cabinetId = Number(data.cabinetId)
  const found = [cards.get(cabinetId), findAuctionedCard(cabinetId), findListedCard(cabinetId)].find((card) => card && canSee(card, userId))
  return found ? { ...describeCard(found, userId), PsaCompany: found.psaCompany } : fail(500, '卡片不存在')
})

for (const search of [cabinetApi.getCardLibraryList, cardApi.getOnSaleListBySearch]) {
  answer(search, ({ data, userId }: Asked<Partial<CabinetSearchBody>>) => {
    const found = findCards(data, userId)
    return { cardCabinet: cutPage(found, data).map((card) => describeCard(card, userId)), total: found.length }
  })
}

/** Visible cards of other users, in a fixed mixed order. */
answer(homeApi.getRecommendList, ({ data, userId }) => {
  const found = findCards(
    {
      ...(data.category === 'bidOrder' ? { type: CardType.forOffers, status: String(CardStatus.listed) } : freeCards),
      searchother: userId,
    },
    userId,
  )
  const mixed = found.toSorted((a, b) => ((a.cabinetId * 37) % 101) - ((b.cabinetId * 37) % 101))
  return cutPage(mixed, data).map((card) => describeCard(card, userId))
})

function countCards(owner: number, viewer: number) {
  const seen = cardsOf(owner).filter((card) => canSee(card, viewer))
  const fen = seen.reduce((sum, { rmbPrice = 0 }) => sum + toFen(rmbPrice), 0)
  return { total: seen.length, totalRmb: fen / 100, nickName: describePerson(owner)?.nickName }
}

answer(cabinetApi.getTotalInfo, (asked) => countCards(requireUser(asked).userId, asked.userId))
answer(cabinetApi.getOtherTotalInfo, ({ data, userId }) => countCards(Number(data.userId), userId))

answer(cabinetApi.getOnSaleList, ({ data, userId }) => {
  const found = cardsOf(Number(data.userId)).filter(({ switchSt, type }) => type !== 7 && switchSt > 4)
  return { cardCabinet: found.map((card) => describeCard(card, userId)), total: found.length }
})

answer(cabinetApi.addCardLibrary, (asked) => {
  const { userId } = requireUser(asked)
  const { data } = asked
  for (const card of 'cards' in data ? data.cards : [{ ...data, imgs: data.img }]) addCard(userId, card)
})
answer(cabinetApi.updateCardLibrary, (asked) => {
  const { userId } = requireUser(asked)
  const { data } = asked
  const changes =
    'cardsUpdateDetail' in data
      ? data.cardsUpdateDetail
      : [{ ...data, imgs: [data.img, ...(cards.get(data.cabinetId)?.imgs.split(',').slice(1) ?? [])].join() }]
  // Check all cards first, so that either all or none are changed.
  for (const { cabinetId } of changes) findOwnCard(cabinetId, userId)
  for (const change of changes) changeCard(userId, change)
})
answer(cabinetApi.delCardCabinetCard, (asked) => {
  const { userId } = requireUser(asked)
  for (const { cabinetId } of asked.data.cabinetIds.map((id) => findOwnCard(id, userId))) cards.delete(cabinetId)
})
answer(cabinetApi.stickyCard, (asked) => {
  const { cabinetId, IsTop } = asked.data
  findOwnCard(cabinetId, requireUser(asked).userId).sortId = IsTop ? nextId() : 0
})

// Cards for offers

answer(orderApi.checkNeedPayOfferMargin, (asked) => ({ needFlag: balanceOf(requireUser(asked).userId, 'offer') <= 0 }))
answer(orderApi.toPutCards, (asked) => [addCard(requireUser(asked).userId, { ...asked.data, ...unlisted }).cabinetId])
answer(orderApi.toUpdateCards, (asked) => {
  changeCard(requireUser(asked).userId, asked.data)
  return [asked.data.cabinetId]
})
answer(orderApi.switchQuoteCard, (asked) => {
  changeCard(requireUser(asked).userId, { ...asked.data, ...unlisted })
  return [asked.data.cabinetId]
})
answer(cabinetApi.updateQuoteCardLibrary, (asked) =>
  changeCard(requireUser(asked).userId, { ...asked.data, type: CardType.ordinary, status: CardStatus.held, offerId: undefined }),
)
answer(orderApi.toQuotedCards, (asked) => {
  const { cabinetId, onLineDay, rmbPriceFen } = asked.data
  const card = findOwnCard(cabinetId, requireUser(asked).userId)
  if (card.type !== CardType.forOffers) fail(500, '该卡片不能接报价')
  if (card.wareCabinetId && card.status === CardStatus.held) findUngiven(card.userId, [Number(card.authenticNumber)])
  changeCard(card.userId, {
    cabinetId,
    onLineDay,
    rmbPrice: rmbPriceFen / 100,
    status: CardStatus.listed,
    switchSt: CardAccess.shown,
    offerId: nextId(),
  })
  openListing(card, asked.data)
})
