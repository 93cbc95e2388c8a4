import { orderApi } from '@/serve/order'
import { requireUser } from '../accounts'
import { answer, cutPage, fail } from '../answer'
import { cards } from '../cabinets'
import { describeListing, findListings } from '../listings'

// Cards that are listed for offers.

const findListed = (offerId: number) => [...cards.values()].find((card) => card.offerId === offerId) ?? fail(500, '商品不存在')

answer(orderApi.getQuoteCardDetail, ({ params, userId }) => describeListing(findListed(Number(params.offerId)), userId))
answer(orderApi.searchQuoteBidorderItem, ({ data, userId }) => {
  const found = findListings(data, userId)
  return { item: cutPage(found, data), total: found.length }
})
answer(orderApi.removeQuoteItem, (asked) => {
  const card = findListed(Number(asked.params.offerId))
  if (card.userId !== requireUser(asked).userId) fail(500, '商品不存在')
  card.status = 0
})
answer(orderApi.getCardShare, ({ params }) => ({ cabinetId: Number(params.cabinetId) }))
