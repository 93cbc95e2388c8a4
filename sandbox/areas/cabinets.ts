/*
 * Answers the calls that show, search, add, change and delete cards in cabinets, and those that
 * put cards up for offers. Reading goes through canSee or findCards with the viewer's id, and
 * writing through findOwnCard or changeCard with the id of the signed-in user. A card for offers
 * is first stored unlisted, then listed under a new offerId, and can be taken down or turned into
 * an ordinary card again.
 */
import { cabinetApi, type CabinetCard, type CabinetSearchBody } from '@/serve/cabinet'
import { cardApi } from '@/serve/card'
import { homeApi } from '@/serve/home'
import { orderApi } from '@/serve/order'
import { CardAccess, CardStatus, CardType, freeCards } from '@/serve/records/cabinet'
import { MessageCode } from '@/utils/cardData'
import { toFen } from '@/utils/money'
import { requireUser } from '../accounts'
import { act, answer, cutPage, fail, nextId, type ApiRequest } from '../answer'
import { findAuctionedCard } from '../auctions'
import { addCard, canSee, cards, cardsOf, changeCard, describeCard, findCards, findOwnCard, unlisted } from '../cabinets'
import { postCustomMessage } from '../chat'
import { findAvailableCards } from '../gifts'
import { findListedCard, openListing } from '../listings'
import { balanceOf } from '../money'
import { describePerson } from '../people'

// The cards in the users' cabinets.

answer(cabinetApi.getCardLibraryDetail, ({ data, userId }) => {
  const cabinetId = Number(data.cabinetId)
  // A card may be in a cabinet, an auction or a listing, and the first one the user may see is
  // taken. Visibility is part of the search, so a hidden match doesn't stop it, and a hidden card
  // gives the same error as a missing one.
  const found = [cards.get(cabinetId), findAuctionedCard(cabinetId), findListedCard(cabinetId)].find((card) => card && canSee(card, userId))
  return found ? { ...describeCard(found, userId), PsaCompany: found.psaCompany } : fail(500, '卡片不存在')
})

for (const search of [cabinetApi.getCardLibraryList, cardApi.getOnSaleListBySearch]) {
  answer(search, ({ data, userId }: ApiRequest<Partial<CabinetSearchBody>>) => {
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
  // The order depends only on the ids, so pages neither repeat nor skip cards while the set stays
  // the same. Ids 1, 2 and 3 give 37, 74 and 10, which puts 3 first, then 1, then 2.
  const mixed = found.toSorted((a, b) => ((a.cabinetId * 37) % 101) - ((b.cabinetId * 37) % 101))
  return cutPage(mixed, data).map((card) => describeCard(card, userId))
})

/**
 * Cards hidden from the viewer are left out, so an owner can see higher totals than a visitor.
 */
function countCards(owner: number, viewer: number) {
  const seen = cardsOf(owner).filter((card) => canSee(card, viewer))
  // Added up in whole fen to avoid rounding errors: 0.1 and 0.2 become 10 + 20 = 30, which gives
  // exactly 0.3.
  const fen = seen.reduce((sum, { rmbPrice = 0 }) => sum + toFen(rmbPrice), 0)
  return { total: seen.length, totalRmb: fen / 100, nickName: describePerson(owner)?.nickName }
}

answer(cabinetApi.getTotalInfo, (request) => countCards(requireUser(request).userId, request.userId))
answer(cabinetApi.getOtherTotalInfo, ({ data, userId }) => countCards(Number(data.userId), userId))

answer(cabinetApi.getOnSaleList, ({ data, userId }) => {
  const found = cardsOf(Number(data.userId)).filter(({ switchSt, type }) => type !== 7 && switchSt > 4)
  return { cardCabinet: found.map((card) => describeCard(card, userId)), total: found.length }
})

answer(cabinetApi.addCardLibrary, (request) => {
  const { userId } = requireUser(request)
  const { data } = request
  // The request holds either a list of cards or the fields of a single one, whose picture is
  // called `img` and has to be renamed.
  const added = ('cards' in data ? data.cards : [{ ...data, imgs: data.img }]).map((card) => addCard(userId, card))
  // Only the list form can name a partner. A missing or unreadable id becomes NaN, which isn't
  // above 0, so no message is sent.
  const partner = 'cards' in data ? Number(data.notifyToUser) : 0
  if (partner > 0)
    postCustomMessage({
      ...{ from: userId, to: partner, msgType: MessageCode.cards, pushContent: '发送了一张卡片' },
      data: { cardInfo: added.map((card) => describeCard(card, partner)), opActionList: [{ opMethod: 'add' }] },
    })
})
answer(cabinetApi.updateCardLibrary, (request) => {
  const { userId } = requireUser(request)
  const { data } = request
  // The single form brings only a new front picture, so the other pictures are taken over from the
  // stored card: 'a,b' with the new picture 'c' becomes 'c,b'.
  const changes =
    'cardsUpdateDetail' in data
      ? data.cardsUpdateDetail
      : [{ ...data, imgs: [data.img, ...(cards.get(data.cabinetId)?.imgs.split(',').slice(1) ?? [])].join() }]
  // Check all cards first, so that either all or none are changed.
  for (const { cabinetId } of changes) findOwnCard(cabinetId, userId)
  for (const change of changes) changeCard(userId, change)
})
act<Partial<CabinetCard>>('change card', ({ userId, data }) => changeCard(userId, data))
answer(cabinetApi.delCardCabinetCard, (request) => {
  const { userId } = requireUser(request)
  // The whole list is checked before the loop deletes anything, so one card of another user stops
  // the entire request.
  for (const { cabinetId } of request.data.cabinetIds.map((id) => findOwnCard(id, userId))) cards.delete(cabinetId)
})
answer(cabinetApi.stickyCard, (request) => {
  const { cabinetId, IsTop } = request.data
  // Pinning uses a fresh id as the sort value, and 0 removes the pin.
  findOwnCard(cabinetId, requireUser(request).userId).sortId = IsTop ? nextId() : 0
})

// Cards for offers

answer(orderApi.checkNeedPayOfferMargin, (request) => ({ needFlag: balanceOf(requireUser(request).userId, 'offer') <= 0 }))
// `unlisted` is spread last, so it overrides what the request says about listing.
answer(orderApi.toPutCards, (request) => [addCard(requireUser(request).userId, { ...request.data, ...unlisted }).cabinetId])
answer(orderApi.toUpdateCards, (request) => {
  changeCard(requireUser(request).userId, request.data)
  return [request.data.cabinetId]
})
answer(orderApi.switchQuoteCard, (request) => {
  changeCard(requireUser(request).userId, { ...request.data, ...unlisted })
  return [request.data.cabinetId]
})
// The fixed values follow the request's data and so win over it. offerId is named explicitly as
// undefined, so that the card loses its link to the old offer.
answer(cabinetApi.updateQuoteCardLibrary, (request) =>
  changeCard(requireUser(request).userId, { ...request.data, type: CardType.ordinary, status: CardStatus.held, offerId: undefined }),
)
answer(orderApi.toQuotedCards, (request) => {
  const { cabinetId, onLineDay, rmbPriceFen } = request.data
  const card = findOwnCard(cabinetId, requireUser(request).userId)
  if (card.type !== CardType.forOffers) fail(500, '该卡片不能接报价')
  // Concerns only cards with a wareCabinetId that are still held; one that is already listed skips
  // this step. It has to come before changeCard, while the card still has its old status.
  if (card.wareCabinetId && card.status === CardStatus.held) findAvailableCards(card.userId, [Number(card.authenticNumber)])
  changeCard(card.userId, {
    cabinetId,
    onLineDay,
    rmbPrice: rmbPriceFen / 100,
    status: CardStatus.listed,
    switchSt: CardAccess.shown,
    offerId: nextId(),
  })
  // Comes last, when the card is already marked as listed under its new offerId.
  openListing(card, request.data)
})
