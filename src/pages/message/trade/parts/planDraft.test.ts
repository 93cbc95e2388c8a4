/*
 * Checks the rules for editing a trade plan: who buys, who pays, how cards travel and which state
 * the plan is in. The user is 5 and the other person 6, and plans pass through `readDraft` as
 * JSON, as they do in the editor.
 */
import { expect, test } from 'vitest'
import { emptyPlan } from '@/components/chat/trade/tradePlan'
import { cardIdsOf, draftState, payOf, readDraft, settleDelivery, totalOf, withCards, withMargin, withPay } from './planDraft'

const [me, peer] = [5, 6]
const mine = { cabinetId: 10, userId: me, rmbPrice: '0.1' }
const theirs = { cabinetId: 101, userId: peer, rmbPrice: 0.2 }
/**
 * Overrides fields of an empty plan. The cards are keyed by id here, while other tests pass a
 * list; `readDraft` takes both.
 */
const open = (plan: object = {}) =>
  readDraft(
    { to: peer, from: me, cardTradeMsg: JSON.stringify({ ...emptyPlan(), ...plan }), cardsInfo: JSON.stringify({ 10: mine, 101: theirs }) },
    me,
    peer,
  )

test('a new trade starts with a card of the other side, and the user is the buyer', () => {
  const draft = readDraft({ to: peer, from: me, tradeType: 0, formDetail: true, cardsInfo: JSON.stringify([theirs]) }, me, peer)
  expect(draft).toMatchObject({ own: [], other: [theirs], plan: { buyerId: me, sellerId: peer, sellerCardIds: '101', sellType: 0 } })
  expect(cardIdsOf(withCards(draft, me, 'own', [mine]).plan, me, 'own')).toBe('10')
})

test.each([
  ['buyer', { buyerId: me, sellerId: peer }],
  ['seller', { buyerId: peer, sellerId: me }],
] as const)('for the %s, only one side pays extra, both deposit the same amount, and totals are exact', (_, sides) => {
  // The second payment clears the first: 12.34 becomes 0 and the other side pays 1. Totals are
  // then 0.1 + 50 + 0 = 50.1 and 0.2 + 50 + 1 = 51.2.
  const draft = open(sides)
  const paid = withPay(withPay(draft.plan, me, 'own', 12.34), me, 'other', 1)
  expect([payOf(paid, me, 'own'), payOf(paid, me, 'other')]).toEqual([0, 1])
  const whole = { ...draft, plan: withMargin(paid, 50) }
  expect([totalOf(whole, me, 'own'), totalOf(whole, me, 'other')]).toEqual([50.1, 51.2])
})

test('an exchange goes through the warehouse, but directly when it has a jersey', () => {
  const draft = open()
  expect(settleDelivery(draft).diliveryType).toBe(2)
  // With a jersey, mail (0) is the only way left for an exchange, so the plan's 2 is replaced.
  expect(settleDelivery({ ...draft, other: [{ ...theirs, subType: 2 }] }).diliveryType).toBe(0)
})

// The `negociationId` makes `readDraft` skip `settleDelivery`, which would otherwise turn 2 into
// 0.
test('a proposal keeps its delivery, even a jersey through the warehouse', () => {
  const read = readDraft(
    {
      to: peer,
      from: me,
      cardTradeMsg: JSON.stringify({ ...emptyPlan(), negociationId: 1, status: 1, bidUserId: peer }),
      cardsInfo: JSON.stringify([{ ...theirs, subType: 2 }]),
    },
    me,
    peer,
  )
  expect(read.plan.diliveryType).toBe(2)
})

test('the state of a plan depends on who proposed it and on changes', () => {
  const plan = { ...emptyPlan(), negociationId: 1, status: 1, bidUserId: peer }
  expect(draftState(emptyPlan(), emptyPlan(), me)).toBe('new')
  // The bidder is checked before any comparison, so a difference from the earlier plan doesn't
  // matter here.
  expect(draftState({ ...plan, bidUserId: me }, plan, me)).toBe('waiting')
  expect(draftState({ ...plan, status: 2 }, plan, me)).toBe('running')
  // A copy still counts as unedited, because plans are compared by content.
  expect(draftState({ ...plan }, plan, me)).toBe('agreeable')
  expect(draftState(withMargin(plan, 1), plan, me)).toBe('changed')
})
