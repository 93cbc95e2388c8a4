import { orderApi } from '@/serve/order'
import { requireUser } from '../accounts'
import { act, answer, cutPage, fail } from '../answer'
import { getMembers } from '../chat'
import { changeTrade, closeTrade, offerTrade, takeTrade, tradesIn } from '../groupTrades'
import { confirmPlan, addDeal } from '../orders/deals'
import { cardPicture } from '../pictures'

// Cards for sale within a group, visible only to its members.

function requireMember(userId: number, tid: number) {
  const isMember = (() => {
    try {
      return getMembers(String(tid), [String(userId)]).length > 0
    } catch {
      return false
    }
  })()
  if (!isMember) fail(500, '您不是群成员')
}

answer(orderApi.getTradingCardsList, (request) => {
  const { userId } = requireUser(request)
  const tid = Number(request.data.tid)
  requireMember(userId, tid)
  // The first page has the newest cards, but within a page the oldest come first, as in a chat.
  return cutPage(tradesIn(tid), request.data).reverse()
})

answer(orderApi.setGroupCardTrade, (request) => {
  const { userId } = requireUser(request)
  const { type, Id, tid, desc: title, rmbPrice, imgs } = request.data
  requireMember(userId, tid)
  if (type === 'del') return closeTrade(userId, Id)
  if (!title.trim() || !imgs || !(rmbPrice >= 0)) fail(500, '请完善卡片信息')
  if (type === 'update') return changeTrade(userId, request.data)
  offerTrade({ tid, userId, title, rmbPrice, imgs })
})

const buy = (userId: number, id: number) => confirmPlan(addDeal(takeTrade(userId, id)))

answer(orderApi.toGroupBuyCard, (request) => buy(requireUser(request).userId, request.data.id))

// Actions of other members. Without an `id` they apply to the group's newest card for sale.

interface Named {
  teamId: string
  id?: number
}

const idOf = ({ teamId, id }: Named) => id ?? tradesIn(Number(teamId))[0]?.id ?? fail(500, '群里没有在售的卡片')

act<{ teamId: string; title: string; price: number; picture?: number }>(
  'offer card in group',
  ({ userId, data: { teamId, title, price, picture = 40 } }) =>
    offerTrade({ tid: Number(teamId), userId, title, rmbPrice: price, imgs: cardPicture(picture) }),
)
act<Named & { price: number }>('reprice card in group', ({ userId, data }) => changeTrade(userId, { Id: idOf(data), rmbPrice: data.price }))
act<Named>('close card in group', ({ userId, data }) => closeTrade(userId, idOf(data)))
act<Named>('buy card in group', ({ userId, data }) => buy(userId, idOf(data)))
