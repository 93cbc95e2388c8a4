import { orderApi, type OfferListing } from '@/serve/order'
import { requireUser } from '../accounts'
import { answer, fail, now, timeText } from '../answer'
import { cards } from '../cabinets'

// Cards that are listed for offers.

const findListed = (offerId: number) => [...cards.values()].find((card) => card.offerId === offerId) ?? fail(500, '商品不存在')

answer(orderApi.getQuoteCardDetail, ({ params }): OfferListing => {
  const offerId = Number(params.offerId)
  const { cabinetId, userId, title, imgs, extImgs, rmbPrice, status, wareCabinetId, jsonData, onLineDay = 30 } = findListed(offerId)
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
    onLineDay,
    expirationAt: timeText(now() + onLineDay * 86_400_000),
    wareHousingId: wareCabinetId,
    jsonData: JSON.stringify(jsonData ?? {}),
  }
})
answer(orderApi.removeQuoteItem, (asked) => {
  const card = findListed(Number(asked.params.offerId))
  if (card.userId !== requireUser(asked).userId) fail(500, '商品不存在')
  card.status = 0
})
answer(orderApi.getCardShare, ({ params }) => ({ cabinetId: Number(params.cabinetId) }))
