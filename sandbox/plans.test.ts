// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import { collector, seller } from './accounts'
import { reset } from './answer'
import './areas/negotiation'
import './areas/orders'
import { createTestBackend } from './testBackend'
import { cards, cardsOf } from './cabinets'
import { messagesOf } from './chat/state'

// Vitest hoists this call above the imports, so modules that load '@/serve/request' get
// './noRequests' instead.
vi.mock('@/serve/request', () => import('./noRequests'))

const ask = createTestBackend()
const [buyer, shop] = ['13800000001', '13800000002']
const act = (operation: string, fields: object, phone = buyer) => ask('POST', `/api/v2/${operation}`, fields, phone)
/**
 * Keeps cards with neither a type nor a status, because `isGone` would refuse a plan with cards
 * that are in another trade.
 */
const offered = (userId: number) => cardsOf(userId).filter(({ type, status }) => !type && !status)

/** Returns a function that lists the chat cards posted since, as [msgType, number of withdrawn cards]. */
function watchCards() {
  // The count is taken when `watchCards` is called, so call it before the first operation whose
  // cards should be listed.
  const known = messagesOf(String(collector), `p2p-${seller}`).length
  return () =>
    messagesOf(String(collector), `p2p-${seller}`)
      .slice(known)
      .map(({ attach }) => {
        const { opActionList = [] } = (attach?.data ?? {}) as { opActionList?: { opMethod: string; msgID: string }[] }
        // `propose` and `closePlan` also put an 'add' entry first, which isn't counted: a first
        // proposal gives [1, 0], its replacement [1, 1].
        return [attach?.msgType, opActionList.filter(({ opMethod }) => opMethod === 'del').length]
      })
}

// Each pair of users has one plan at most, so a plan left by one test would count as the previous
// one in the next.
beforeEach(reset)

test('both sides change a plan until it becomes an order, and each new chat card withdraws the previous one', async () => {
  const posted = watchCards()
  const [wanted, given] = [offered(seller)[0]?.cabinetId, offered(collector)[0]?.cabinetId]
  // With `isFixedPrice` 0 this is an exchange, so `requirePrice` doesn't apply. The margins keep
  // the order unpaid; if all four amounts were 0, `submitPlan` would mark it as paid at once.
  const plan = {
    oppUserId: seller,
    buyerCabinetIds: [given],
    sellerCabinetIds: [wanted],
    buyerPay: 1234,
    buyerMargin: 5000,
    sellerMargin: 5000,
    isFixedPrice: 0,
  }
  const { negociationId } = (await act('negociation/postNegociation', plan)).data
  // `pairOf` sorts the two ids, so the shop finds the same plan from its side. The seller's cards
  // come first in `cardInfo`.
  const seen = (await act('negociation/getNegociationInfo', { oppUserId: collector }, shop)).data
  expect(seen).toMatchObject({
    negociationId,
    status: 1,
    bidUserId: collector,
    buyerId: collector,
    buyerPay: 1234,
    cardInfo: [{ cabinetId: wanted }, { cabinetId: given }],
  })

  // The seller is the caller now. Without `isSeller` the roles would swap, and `requireCards`
  // would find each card with the wrong owner.
  const changed = { ...plan, negociationId, oppUserId: collector, isSeller: true, buyerPay: 2000 }
  expect((await act('negociation/postNegociation', changed, shop)).data).toMatchObject({
    negociationId,
    bidUserId: seller,
    buyerId: collector,
    buyerPay: 2000,
  })
  const orders = [await act('order/submit', { negociationId }), await act('order/submit', { negociationId }, shop)].map(
    ({ data }) => data.orderNo,
  )
  expect(new Set(orders).size).toBe(1)
  expect((await act('negociation/getNegociationInfo', { oppUserId: seller })).data).toMatchObject({ status: 2, orderNo: orders[0] })
  // `closePlan` fails before it posts anything, so this attempt leaves no card in the list below.
  expect((await act('negociation/delNegociation', { userId: seller })).resultCode).toBe(500)
  expect(posted()).toEqual([
    [1, 0],
    [1, 1],
    [2, 1],
  ])
})

test('the error names unavailable cards, and a withdrawn plan cannot become an order', async () => {
  const posted = watchCards()
  const [first, second] = offered(seller)
  // 100,000,000 fen is a million yuan, meant to exceed the listed price, which `requirePrice`
  // checks because the buyer offers no cards.
  const plan = { oppUserId: seller, sellerCabinetIds: [first?.cabinetId, second?.cabinetId], isFixedPrice: 1, buyerPay: 100_000_000 }
  const { negociationId } = (await act('negociation/postNegociation', plan)).data
  // Changes the stored cards directly, as if another trade had taken them after the proposal.
  for (const card of [first, second]) Object.assign(cards.get(card?.cabinetId ?? 0) ?? {}, { status: 2 })
  expect(await act('order/preSubmit', { negociationId })).toMatchObject({
    resultCode: 801,
    message: `${first?.cabinetId},${second?.cabinetId}`,
  })
  await act('negociation/delNegociation', { userId: collector }, shop)
  // The repeated call finds no plan and returns without posting, hence a single 103 card below.
  await act('negociation/delNegociation', { userId: collector }, shop)
  expect((await act('negociation/getNegociationInfo', { oppUserId: seller })).data ?? {}).not.toHaveProperty('negociationId')
  expect((await act('order/submit', { negociationId })).resultCode).toBe(500)
  expect(posted()).toEqual([
    [1, 0],
    [103, 1],
  ])
})

test('a plan that was replaced by a new one cannot become an order', async () => {
  const plan = { oppUserId: seller, sellerCabinetIds: [offered(seller)[0]?.cabinetId], isFixedPrice: 1, buyerPay: 100_000_000 }
  const { data: replaced } = await act('negociation/postNegociation', plan)
  // Without a `negociationId` the proposal gets a new number, takes the pair's place in `plans`
  // and drops the deal of the old number.
  const { data: current } = await act('negociation/postNegociation', plan)
  expect((await act('order/submit', { negociationId: replaced.negociationId })).resultCode).toBe(500)
  expect((await act('order/submit', { negociationId: current.negociationId })).resultCode).toBe(200)
})

test('a buyer cannot pay less than the listed price, also when it rises later, and a plan needs a valid delivery', async () => {
  const card = offered(seller)[0]
  // `rmbPrice` is in yuan, `buyerPay` in fen. Paying exactly this amount is allowed; one fen less
  // is refused.
  const price = 100 * Number(card?.rmbPrice)
  const plan = { oppUserId: seller, sellerCabinetIds: [card?.cabinetId], isFixedPrice: 1, buyerPay: price }
  for (const refused of [{ buyerPay: price - 1 }, { diliveryType: 4 }])
    expect((await act('negociation/postNegociation', { ...plan, ...refused })).resultCode).toBe(500)
  const { negociationId } = (await act('negociation/postNegociation', plan)).data
  // Storing the fen amount as yuan makes the card 100 times dearer: at 50 yuan, `buyerPay` stays
  // 5,000 fen while the price becomes 500,000 fen.
  Object.assign(cards.get(card?.cabinetId ?? 0) ?? {}, { rmbPrice: price })
  expect((await act('order/submit', { negociationId })).resultCode).toBe(500)
  // The amount is the same as before, but `bidUserId` is now the seller, so `requirePrice` lets it
  // pass here and again when the buyer submits.
  const lowered = { ...plan, oppUserId: collector, negociationId, isSeller: true }
  expect((await act('negociation/postNegociation', lowered, shop)).resultCode).toBe(200)
  expect((await act('order/submit', { negociationId })).resultCode).toBe(200)
})
