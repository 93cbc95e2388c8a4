/*
 * Runs orders in which users submit stored cards for auction. An order starts as reviewed, becomes
 * quoted when the platform sets its prices, then confirmed by the owner and finally paid out;
 * until it is confirmed it can be cancelled instead. The warehouse status of the cards has to move
 * along with the order, so each step changes both. Client requests drive submission, confirmation
 * and cancelling, while the two `act` steps play the platform's part. Quotes are held in fen and
 * shown in yuan.
 */
import { orderApi, ReAuctionOrderStatus, WareStatus, type ReAuctionOrder, type ReAuctionOrderDetail } from '@/serve/order'
import { toFen } from '@/utils/money'
import { requireUser } from '../accounts'
import { act, answer, cutPage, fail, nextId, now, state, timeText } from '../answer'
import { briefOf, findCard } from '../cabinets'
import { findAvailableCards } from '../gifts'
import { changeBalance } from '../money'
import { describePerson } from '../people'
import { changeStorageRecord } from '../storedCards'

// Owners hand over cards of the transfer warehouse for auction, and the platform pays them in advance.

const { reviewed, quoted, cancelled, confirmed, paidOut } = ReAuctionOrderStatus

/**
 * Cards are referenced by `cabinetId`, so pictures, titles and values are read from the cabinet
 * each time. Only the quote belongs to the order itself.
 */
interface ReAuction {
  orderNo: string
  userId: number
  agentId?: number
  status: number
  createdAt: string
  /** `quote`: the platform's advance payment for the card, in fen. */
  cards: { cabinetId: number; quote: number }[]
}

const orders = state(() => new Map<string, ReAuction>())
/**
 * Another user's order fails with the same message as an unknown number, so the answer doesn't
 * reveal that it exists.
 */
const findOrder = (userId: number, orderNo: string) => {
  const order = orders.get(orderNo)
  return order?.userId === userId ? order : fail(500, '上拍订单不存在')
}

/** Yuan. */
const totalOf = ({ cards }: ReAuction) => cards.reduce((sum, { quote }) => sum + quote, 0) / 100

/**
 * Puts cards back to stored in the warehouse. It leaves the order alone, so the caller has to
 * update that.
 */
function release(cards: ReAuction['cards']) {
  for (const { cabinetId } of cards) changeStorageRecord(findCard(cabinetId), { status: WareStatus.stored })
}

answer(orderApi.wareToReAuction, (request) => {
  const { userId } = requireUser(request)
  const { authenticNumber, toUserID } = request.data
  if (authenticNumber.length === 0) fail(500, '请选择卡片')
  // The agent is optional, but one that is named must be a known person with an agent level.
  if (toUserID !== undefined && !describePerson(toUserID)?.agentLevel) fail(500, '经纪人不存在')
  // All cards are looked up before the first status changes, so a failing lookup leaves the
  // warehouse as it was.
  const handedOver = findAvailableCards(userId, authenticNumber)
  for (const card of handedOver) changeStorageRecord(card, { status: WareStatus.submittedForAuction })
  // Quotes start at 0, so the order's total is 0 until the platform has quoted.
  const order = {
    orderNo: `SP${nextId()}`,
    userId,
    agentId: toUserID,
    status: reviewed,
    createdAt: timeText(now()),
    cards: handedOver.map(({ cabinetId }) => ({ cabinetId, quote: 0 })),
  }
  orders.set(order.orderNo, order)
})

answer(orderApi.wareReAuctionList, (request) => {
  const { userId } = requireUser(request)
  const { orderStatus } = request.data
  // The map is in order of creation, so reversing puts the newest first; the spread makes the copy
  // that `reverse` changes. An undefined `orderStatus` means every status.
  const found = [...orders.values()]
    .reverse()
    .filter((order) => order.userId === userId && (orderStatus === undefined || order.status === orderStatus))
  // `imgs` on a card is a comma-separated string. The list shows the first picture of each card,
  // or an empty string if there is none.
  const rows = found.map((order): ReAuctionOrder => {
    const { orderNo, status, cards } = order
    return {
      orderNo,
      cardCount: cards.length,
      orderStatus: status,
      imgs: cards.map(({ cabinetId }) => findCard(cabinetId).imgs?.split(',')[0] ?? ''),
      tsPriceTotal: totalOf(order),
    }
  })
  return { list: cutPage(rows, request.data) }
})

answer(orderApi.wareReAuctionDetail, (request): ReAuctionOrderDetail => {
  const order = findOrder(requireUser(request).userId, request.data.orderNo)
  // `price` is the card's own value and `tsPrice` the platform's quote, converted from fen to
  // yuan.
  const cards = order.cards.map(({ cabinetId, quote }) => {
    const card = findCard(cabinetId)
    const { title, imgs, rmbPrice } = briefOf(card)
    return { authenticNumber: card.authenticNumber ?? '', title, imgs, price: rmbPrice, tsPrice: quote / 100 }
  })
  // `count` and `totalPrice` cover the whole order, although `list` holds just the requested page.
  return {
    count: cards.length,
    orderStatus: order.status,
    totalPrice: totalOf(order),
    createAt: order.createdAt,
    agentUserInfo: order.agentId ? describePerson(order.agentId) : null,
    list: cutPage(cards, request.data),
  }
})

answer(orderApi.wareReAuctionSubmit, (request) => {
  const order = findOrder(requireUser(request).userId, request.data.orderNo)
  if (order.status !== quoted) fail(500, '订单状态已变化，请刷新后重试')
  // Cards keep the number as text while the request lists numbers, so it is converted before
  // comparing.
  const isConfirmed = ({ cabinetId }: { cabinetId: number }) =>
    request.data.authenticNumber.includes(Number(findCard(cabinetId).authenticNumber))
  const kept = order.cards.filter(isConfirmed)
  // Checked before any card is released, so a refused confirmation changes neither cards nor
  // order.
  if (kept.length === 0) fail(500, '请先选择卡片')
  release(order.cards.filter((card) => !isConfirmed(card)))
  for (const { cabinetId } of kept) changeStorageRecord(findCard(cabinetId), { status: WareStatus.toAuction })
  // Cards that weren't confirmed leave the order, so the later payment covers just the rest. With
  // quotes of 8000, 8000 and 4000 fen, dropping the last lowers the total from 200 to 160 yuan.
  Object.assign(order, { status: confirmed, cards: kept })
})

answer(orderApi.removeReAuction, (request) => {
  const order = findOrder(requireUser(request).userId, request.params.orderNo ?? '')
  // Once confirmed, the cards are marked for auction and the order can't be withdrawn.
  if (order.status !== reviewed && order.status !== quoted) fail(500, '订单已无法取消')
  release(order.cards)
  order.status = cancelled
})

/** Returns the user's newest order with one of these states. */
const newest = (userId: number, ...states: number[]) =>
  [...orders.values()].findLast((order) => order.userId === userId && states.includes(order.status)) ?? fail(500, '没有这样的上拍订单')

/** The platform quotes its advance payment. `prices` in yuan, one for each card; the default is 80% of the card's value. */
act<{ prices?: number[] }>('quote re-auction', ({ userId, data: { prices = [] } }) => {
  // Quoted orders are accepted too, so running this again before confirmation replaces the quotes.
  const order = newest(userId, reviewed, quoted)
  order.status = quoted
  // Prices match cards by position, and cards beyond the end of `prices` get the default. A card
  // worth 250 yuan is quoted at 200 yuan, stored as 20000 fen; one without a value gets 0.
  for (const [index, card] of order.cards.entries()) card.quote = toFen(prices[index] ?? (findCard(card.cabinetId).rmbPrice ?? 0) * 0.8)
  return { orderNo: order.orderNo }
})

act('pay re-auction', ({ userId }) => {
  const order = newest(userId, confirmed)
  // A paid order no longer matches `newest` with `confirmed`, so repeating the action can't pay
  // the same order twice.
  order.status = paidOut
  changeBalance(userId, 'wallet', toFen(totalOf(order)), { type: 18, desc: '上拍预付打款', orderNo: order.orderNo })
})
