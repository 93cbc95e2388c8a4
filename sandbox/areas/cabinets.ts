import { cabinetApi, type CabinetSearchBody } from '@/serve/cabinet'
import { cardApi } from '@/serve/card'
import { requireUser } from '../accounts'
import { answer, cutPage, fail, type Asked } from '../answer'
import { findAuctionedCard } from '../auctions'
import { cards, cardsOf, describeCard, findCards } from '../cabinets'
import { describePerson } from '../people'

// People's cards: found, looked at, counted.

answer(cabinetApi.getCardLibraryDetail, ({ data, userId }) => {
  const cabinetId = Number(data.cabinetId)
  return describeCard(cards.get(cabinetId) ?? findAuctionedCard(cabinetId) ?? fail(500, '卡片不存在'), userId)
})

for (const search of [cabinetApi.getCardLibraryList, cardApi.getOnSaleListBySearch]) {
  answer(search, ({ data, userId }: Asked<Partial<CabinetSearchBody>>) => {
    const found = findCards(data, userId)
    return { cardCabinet: cutPage(found, data).map((card) => describeCard(card, userId)), total: found.length }
  })
}

function countCards(owner: number, viewer: number) {
  const seen = cardsOf(owner).filter(({ switchSt }) => switchSt || owner === viewer)
  const fen = seen.reduce((sum, { rmbPrice = 0 }) => sum + Math.round(rmbPrice * 100), 0)
  return { total: seen.length, totalRmb: fen / 100, nickName: describePerson(owner)?.nickName }
}

answer(cabinetApi.getTotalInfo, (asked) => countCards(requireUser(asked).userId, asked.userId))
answer(cabinetApi.getOtherTotalInfo, ({ data, userId }) => countCards(Number(data.userId), userId))
