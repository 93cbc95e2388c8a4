/*
 * Checks that an order maker creates no second order while the result of the first is uncertain,
 * and which changes alter an order's terms. A maker remembers an unknown result between calls, so
 * create uses a fresh one unless the test passes its own. The shared plan exchanges cards 12 and
 * 14 of seller 1 for card 13 of buyer 5.
 */
import { expect, test } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { orderApi, type OrderInfo } from '@/serve/order'
import { answer, fail, noReply, type Answer } from '@/test-answers'
import { createOrderMaker, termsOf } from './plannedOrder'

const card = (cabinetId: number) => ({ cabinetId, title: '', imgs: '', rmbPrice: 1 })
const planned = {
  sellType: 0,
  buyerId: 5,
  sellerId: 1,
  diliveryType: 0,
  buyerMargin: 100,
  sellerCabinetBrief: [card(12), card(14)],
  buyerCabinetBrief: [card(13)],
} as OrderInfo
const create = (make = createOrderMaker()) => make({ negociationId: 3, toUserId: 5, feeDetail: {}, orderInfo: planned }, planned)
const listed = (...orders: Partial<OrderInfo>[]) => ({ orders }) as Answer<{ orders: OrderInfo[] }>

// None of these replies contains an order number, so the maker searches the unpaid orders. It
// skips order 1, whose two sides are 1 and 6, and accepts order 2 because card 12, the first
// planned seller card, is in its cabinetBrief.
test.each([
  ['got no response', noReply],
  ['was created without a number in the response', {}],
  ['was refused because it exists already', fail(500, '商品已下架')],
])('an exchange order that %s is found by its card and the other person', async (_, reply) => {
  answer(orderApi.submitOrder, reply)
  answer(
    orderApi.getOrderList,
    listed(
      { ...planned, orderNo: '1', buyerId: 6 },
      { ...planned, orderNo: '2', sellerCabinetBrief: undefined, cabinetBrief: [card(13), card(12)] },
    ),
  )
  expect(await create()).toBe('2')
})

test('no second order is created while the result of the first is unknown', async () => {
  const make = createOrderMaker()
  const sent = answer(orderApi.submitOrder, noReply)
  answer(orderApi.getOrderList, noReply)
  // The second call only repeats the failed search, so submitOrder has still been sent just once.
  expect([await create(make), await create(make), sent.length, dialogs.toast?.text]).toEqual([undefined, undefined, 1, '网络异常，请重试'])
  // An empty list settles that no order exists. The same maker may then submit again and gets
  // number 7.
  answer(orderApi.getOrderList, listed())
  answer(orderApi.submitOrder, { orderNo: '7' })
  expect(await create(make)).toBe('7')
})

test('unavailable cards are reported without their ids', async () => {
  answer(orderApi.submitOrder, fail(801, '12,13'))
  // The search has to succeed here; without a reply, the network toast would replace the one about
  // the cards.
  answer(orderApi.getOrderList, listed())
  expect([await create(), dialogs.toast?.text]).toEqual([undefined, '存在无法交易的卡片'])
})

// Each row changes one field of the plan. The price isn't among the terms, so a buyerPay of 9
// leaves them equal, while a deposit of 0 instead of 100 doesn't.
test.each<[string, Partial<OrderInfo>, boolean]>([
  ['has its cards in a different sequence', { sellerCabinetBrief: [card(14), card(12)] }, true],
  ['has a higher price', { buyerPay: 9 }, true],
  ['has another title on a card', { sellerCabinetBrief: [card(12), { ...card(14), title: '复刻卡' }] }, false],
  ['lacks a card', { sellerCabinetBrief: [card(12)] }, false],
  ['has a smaller deposit', { buyerMargin: 0 }, false],
  ['has another delivery type', { diliveryType: 1 }, false],
])('an order that %s has the planned terms: %s', (_, change, isSame) => {
  expect(termsOf({ ...planned, ...change } as OrderInfo) === termsOf(planned)).toBe(isSame)
})
