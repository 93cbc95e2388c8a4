/*
 * Checks how a trade plan is read from a backend record, turned into a request and mapped to each
 * side's next step. The tests start from `plan`, a proposal between user 5 as seller and user 6 as
 * buyer. Each table row overrides the fields that decide its case.
 */
import { expect, test } from 'vitest'
import { SellType } from '@/serve/order'
import { changedPrice, emptyPlan, planBody, planState, readPlan, type TradePlan } from './tradePlan'

const [seller, buyer] = [5, 6]
const plan = (more: Partial<TradePlan>): TradePlan => ({
  ...emptyPlan(),
  negociationId: 1,
  sellerId: seller,
  buyerId: buyer,
  status: 1,
  ...more,
})

// In status 1 the proposer waits, and the other side confirms, or pays if any amount is above
// zero. A `bidUserId` of 0 counts as the buyer's proposal, so a seller's deposit of 1 gives the
// seller "pay".
test.each<[more: Partial<TradePlan>, seller: string, buyer: string]>([
  [{ negociationId: 0 }, 'none', 'none'],
  [{ status: 0 }, 'none', 'none'],
  [{ bidUserId: buyer }, 'confirm', 'waiting'],
  [{ bidUserId: seller, buyerPay: 50 }, 'waiting', 'pay'],
  [{ bidUserId: 0, sellerMargin: 1 }, 'pay', 'waiting'],
  [{ status: 2 }, 'paying', 'paying'],
  [{ status: 3 }, 'pay', 'paid'],
  [{ status: 4 }, 'paid', 'pay'],
  [{ status: 5 }, 'sold', 'sold'],
  [{ status: 6 }, 'off', 'off'],
  [{ status: 9 }, 'none', 'none'],
])('a plan with %j is "%s" for its seller and "%s" for its buyer', (more, ...states) => {
  expect([planState(plan(more), seller), planState(plan(more), buyer)]).toEqual(states)
})

test('amounts are read as yuan and sent as fen', () => {
  // Here 1999 is fen, as in a record: it is read as 19.99 and must be sent as 1999 again.
  const info = { ...plan({ sellType: SellType.sale, sellerCardIds: '101,102' }), buyerPay: 1999 }
  const read = readPlan(info)
  expect(read).toMatchObject({ buyerPay: 19.99, buyerMargin: 0 })
  expect(read && planBody(read, buyer, seller)).toMatchObject({
    buyerPay: 1999,
    isSeller: false,
    isFixedPrice: 1,
    sellerCabinetIds: [101, 102],
    buyerCabinetIds: [],
  })
  expect([readPlan(undefined), readPlan({ ...info, negociationId: 0 })]).toEqual([undefined, undefined])
})

test.each<[string, Partial<TradePlan>]>([
  ['a card of the buyer', { buyerCardIds: '7' }],
  ['money of the seller', { sellerPay: 5 }],
  ['a deposit', { buyerMargin: 5 }],
])('a purchase with %s is read as an exchange', (_, more) => {
  // Without `more` this is a purchase. One extra term is enough to make it an exchange.
  const read = readPlan(plan({ sellType: SellType.sale, sellerCardIds: '101', buyerPay: 100, ...more }))
  expect(read?.sellType).toBe(SellType.exchange)
})

test.each([
  [0, 0, undefined],
  [2, 2, undefined],
  [4, 2, true],
  [5, 2, true],
])('a plan with delivery type %i is shown with type %i; invalid: %s', (diliveryType, shown, hasInvalidDelivery) => {
  // Types 4 and 5 have no entry in `deliveryNames`. Without a jersey among the cards, the plan
  // falls back to type 2.
  const read = readPlan({ ...plan({}), diliveryType: diliveryType as TradePlan['diliveryType'] })
  expect([read?.diliveryType, read?.hasInvalidDelivery]).toEqual([shown, hasInvalidDelivery])
})

test.each<[string, Partial<TradePlan>, number | undefined]>([
  ['the buyer at the listed price', { bidUserId: buyer, buyerPay: 800 }, undefined],
  ['the buyer before the price rose', { bidUserId: buyer, buyerPay: 329 }, 800],
  ['the buyer before the price fell', { bidUserId: 0, buyerPay: 900 }, 800],
  ['the seller at a lower price', { bidUserId: seller, buyerPay: 329 }, undefined],
])('a purchase proposed by %s has the changed price %j', (_, more, price) => {
  const cardInfo = [{ cabinetId: 101, userId: seller, rmbPrice: '800' }]
  // The buyer's 329 differs from the listed 800, so 800 is returned. The seller may ask for 329,
  // which gives undefined.
  expect(changedPrice(plan({ sellType: SellType.sale, sellerCardIds: '101', cardInfo, ...more }))).toBe(price)
})
