import type { CabinetCard } from '@/serve/cabinet'
import { orderApi, type OfferListing } from '@/serve/order'
import { requireUser } from '../accounts'
import { answer, cutPage, fail, now, timeText } from '../answer'
import { cards } from '../cabinets'
import { hasWords } from '../cards'

// Cards that are listed for offers.

const findListed = (offerId: number) => [...cards.values()].find((card) => card.offerId === offerId) ?? fail(500, '商品不存在')

function describeListing({ offerId = 0, cabinetId, userId, title, imgs, extImgs, rmbPrice, status, wareCabinetId, jsonData, onLineDay = 30 }: CabinetCard): OfferListing {
  return {
    offerId,
    cabinetId,
    itemOwnerId: userId,
    title,
    imgs,
    extImgs,
    rmbPrice,
    offerType: offerId % 3 ? 0 : 2,
    orderStatus: 0,
    isDeleted: Number(status !== 1),
    bidCnt: offerId % 5,
    listFlag: 1,
    onLineDay,
    expirationAt: timeText(now() + onLineDay * 86_400_000),
    wareHousingId: wareCabinetId,
    jsonData: JSON.stringify(jsonData ?? {}),
  }
}

answer(orderApi.getQuoteCardDetail, ({ params }) => describeListing(findListed(Number(params.offerId))))
answer(orderApi.searchQuoteBidorderItem, ({ data }) => {
  const { itemOwnerId, keyword = [], orderStatus } = data
  const isWanted = ({ type, status, offerId, userId, title = '' }: CabinetCard) =>
    type === 7 && status === 1 && offerId && (!itemOwnerId || userId === itemOwnerId) && (!keyword.length || keyword.some((words) => hasWords(title, words)))
  const found = orderStatus.split(',').includes('0') ? [...cards.values()].filter(isWanted) : []
  return { item: cutPage(found, data).map(describeListing), total: found.length }
})
answer(orderApi.removeQuoteItem, (asked) => {
  const card = findListed(Number(asked.params.offerId))
  if (card.userId !== requireUser(asked).userId) fail(500, '商品不存在')
  card.status = 0
})
answer(orderApi.getCardShare, ({ params }) => ({ cabinetId: Number(params.cabinetId) }))
