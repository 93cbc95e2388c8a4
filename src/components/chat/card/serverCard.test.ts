/*
 * Checks what a card message shows and offers, with user 5 as seller and user 6 as buyer. The
 * tests cover the next step for each side, the state shared by the cards of one order, withdrawn
 * cards, the choice between hidden, tip and card, and the summary of the cards offered. State goes
 * through `recordCards` into a Pinia store and is read back with `currentState` and `cardEnding`,
 * so messages must be recorded before they are read.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import type { IMMessage } from '@/platform/im'
import { setStorage } from '@/platform/storage'
import { cardDataOf, type CardData } from '@/utils/cardData'
import { recordCards, currentState, cardEnding } from './cardStates'
import { summarise } from './cardContent'
import { cardStep, cardSteps, isHidden, isTip } from './serverCard'

const [seller, buyer] = [5, 6]
/**
 * Switches the signed-in user; the same data then reads differently.
 */
const viewAs = (userId: number) => setStorage('userId', userId)
// A new store for each test keeps recorded states apart. The seller is the reader unless a test
// switches.
beforeEach(() => {
  setActivePinia(createPinia())
  setStorage('token', 'token')
  viewAs(seller)
})

/**
 * Never reset between tests, because `cardStates` keeps its withdrawal times outside the store.
 * Ids that start again at card1 could meet times left by an earlier test.
 */
let time = 0
/**
 * A message from the buyer to the seller. `idServer` raises the counter before `time` reads it, so
 * the first message is card1 at time 1 and each further call makes a newer one. `more` comes last
 * and overrides anything.
 */
const posted = (msgType: number, data: object, more: Partial<IMMessage> = {}): IMMessage => ({
  ...{
    idClient: '',
    scene: 'p2p',
    type: 'custom',
    from: String(buyer),
    to: String(seller),
    fromNick: '',
    fromClientType: 'Server',
    body: '',
  },
  ...{ sessionId: `p2p-${buyer}`, target: String(buyer), flow: 'in', status: 'sent', idServer: `card${(time += 1)}`, time },
  attach: { msgType, data },
  ...more,
})

// `by`: who has already taken the current step.
test.each<[code: number, sellType: number, status: number, sub: number, by: number, sellerReads: string, buyerReads: string]>([
  [2, 2, 1, 0, 0, '', '去付款'],
  [2, 2, 1, 0, buyer, '', ''],
  [2, 7, 2, 0, buyer, '去发货', '提醒对方发货'],
  [2, 2, 3, 0, seller, '提醒对方收货', '确认收货'],
  [2, 2, 5, 0, 0, '已付款', '已付款'],
  [2, 4, 2, 0, buyer, '去发货', '提醒对方发货'],
  [2, 4, 3, 0, seller, '提醒对方收货', '确认收货'],
  [2, 4, 4, 0, buyer, '已付款', '已付款'],
  [2, 2, 2, 1, buyer, '退款申请中', '退款申请中'],
  [2, 0, 1, 0, buyer, '去付款', '已付款'],
  [2, 0, 2, 0, seller, '提醒对方发货', '去发货'],
  [2, 0, 3, 0, buyer, '确认收货', '已收货'],
  [2, 0, 4, 51, 0, '已评价', '去评价'],
  [2, 0, 9, 0, 0, '', ''],
  [3, 2, 2, 0, 0, '去发货', '提醒对方发货'],
  [3, 2, 2, 1, 0, '退款申请中', '退款申请中'],
  [3, 2, 3, 1, 0, '已发货', '已发货'],
  [3, 0, 2, 1, 0, '退款申请中', '退款申请中'],
  [3, 0, 3, 1, seller, '已收货', '确认收货'],
  [3, 0, 4, 0, 0, '已发货', '已发货'],
  [4, 2, 4, 52, 0, '去评价', '已评价'],
  [4, 2, 4, 53, 0, '已评价', '已评价'],
  [4, 2, 4, 0, seller, '已评价', '去评价'],
  [5, 2, 2, 1, buyer, '去处理', '取消退款'],
  [5, 2, 2, 3, buyer, '已撤销退款', '已撤销退款'],
  [5, 2, 2, 5, buyer, '', ''],
  [7, 2, 2, 0, seller, '去处理', '取消申请'],
  [7, 2, 2, 2, seller, '已拒绝', '已拒绝'],
  [8, 2, 3, 0, 0, '提醒对方收货', '确认收货'],
  [8, 2, 4, 0, buyer, '已收货', '已收货'],
  [8, 0, 2, 0, 0, '', ''],
  [1, 0, 2, 0, 0, '', ''],
])(
  'code %i of a sale %i at %i/%i by %i: the seller reads "%s", the buyer "%s"',
  (code, sellType, currentOrderStatus, subOrderStatus, operatorUserId, ...texts) => {
    // Codes may be strings.
    const data = {
      sellType,
      currentOrderStatus: String(currentOrderStatus),
      subOrderStatus,
      operatorUserId,
      sellerUserId: String(seller),
      applierId: buyer,
    }
    // Reads the step as one of the two sides. The user must be switched before `cardStep` runs,
    // since the data itself doesn't say who is looking.
    const read = (viewer: number) => {
      viewAs(viewer)
      const step = cardStep(code, data)
      return step ? cardSteps[step].text : ''
    }
    // Seller first, then buyer, like the last two columns of the table.
    expect([read(seller), read(buyer)]).toEqual(texts)
  },
)

test('all cards of an order show its newest state, whatever card loads first, but an address request keeps its outcome', () => {
  const order = { orderNo: 'CK1', sellType: 2, sellerUserId: seller }
  const paid = posted(2, { ...order, currentOrderStatus: 2 })
  const refund = posted(5, { ...order, currentOrderStatus: 2, subOrderStatus: 1 })
  const moved = posted(7, { ...order, subOrderStatus: 1 })
  const shipped = posted(3, { ...order, currentOrderStatus: 3 })
  // The newest message is recorded first, as when a chat opens at its end and loads older messages
  // later.
  recordCards([shipped])
  // `shipped` is the same object and is skipped this time. `paid` and `refund` are older, so their
  // status 2 must not replace the 3 already stored.
  recordCards([paid, refund, moved, shipped])
  expect([paid, refund, shipped].map((card) => currentState(card).currentOrderStatus)).toEqual([3, 3, 3])
  // The address request belongs to the same order but keeps the step it was sent with.
  expect(currentState(moved).subOrderStatus).toBe(1)
  recordCards([posted(9, { ...order, currentOrderStatus: 5 })])
  // `moved` carries no order status. That becomes NaN, which is neither cancelled nor below 0, so
  // the card has no ending.
  expect([paid, moved].map(cardEnding)).toEqual(['订单已取消', ''])
})

test('later messages withdraw and restore a card, even when older messages load last', () => {
  // The 'add' entry has no message id and is skipped when recorded, so the plan doesn't withdraw
  // anything.
  const plan = posted(1, { negociationId: 1, opActionList: [{ opMethod: 'add', msgID: '' }] })
  const gift = posted(97, { cardInfo: { orderNo: 'ZS1' } })
  const change = (opMethod: 'del' | 'cancelDel', msgID: string, title?: string) =>
    posted(-1, { opActionList: [{ opMethod, msgID, title }] })
  // Created in this order, `revived` is newer than `withdrawn`.
  const [withdrawn, revived] = [change('del', plan.idServer, '方案已更新'), change('cancelDel', plan.idServer)]
  recordCards([plan, gift, withdrawn, change('del', 'ZS1')])
  // The plan is found by its server id, the gift by its order number. The gift's withdrawal has no
  // title, so the general text appears.
  expect([plan, gift].map(cardEnding)).toEqual(['方案已更新', '已失效'])
  recordCards([revived])
  // The copy is a new object, so it isn't skipped as already read. It reaches the comparison of
  // times, where it is older than `revived` and is ignored; the plan stays valid.
  recordCards([{ ...withdrawn }])
  expect(cardEnding(plan)).toBe('')
})

// The same code can lead to different results: a receipt by the reader is hidden while one by the
// buyer is a card, and code 2 is a tip with step 1 but a card with an empty step.
test.each<[code: number, data: CardData, as: 'hidden' | 'tip' | 'card']>([
  [-1, {}, 'hidden'],
  [1, { opActionList: [{ opMethod: 'del', msgID: '1' }] }, 'hidden'],
  [97, { opActionList: [{ opMethod: 'del', msgID: '1' }] }, 'tip'],
  [4, { subOrderStatus: 53 }, 'hidden'],
  [8, { operatorUserId: String(seller), cardInfo: [] }, 'hidden'],
  [8, { operatorUserId: buyer, cardInfo: [] }, 'card'],
  [3, {}, 'tip'],
  [3, { cardInfo: [] }, 'card'],
  [2, { subOrderStatus: 1 }, 'tip'],
  [2, { subOrderStatus: '' }, 'card'],
  [5, { subOrderStatus: 1 }, 'card'],
  [5, { subOrderStatus: '2' }, 'tip'],
  [103, {}, 'tip'],
])('a message of code %i with %j is shown as %s', (code, data, as) => {
  const message = posted(code, data)
  // Hidden is asked first, so a message that also qualifies as a tip counts as hidden.
  expect(isHidden(message) ? 'hidden' : isTip(message) ? 'tip' : 'card').toBe(as)
})

test('a card shows the most expensive card and the total of the receiver, or of the sender when the receiver gives none', () => {
  const own = [
    { userId: seller, title: '便宜', rmbPrice: '9' },
    { userId: seller, title: '贵', rmbPrice: 10.1 },
  ]
  // Placed before the receiver's cards and priced higher, so neither position nor price alone may
  // decide the title.
  const theirs = [{ userId: buyer, title: '对方', rmbPrice: 99 }]
  // The sender's 99 is left out: 9 + 10.1 gives 19.10 for two cards.
  expect(summarise(posted(1, { cardInfo: [...theirs, ...own] }))).toMatchObject({ title: '贵', count: 2, worth: '19.10' })
  expect(summarise(posted(1, { cardInfo: theirs }))).toMatchObject({ title: '对方', count: 1, worth: '99.00' })
  // Without cards there is no most expensive one, and title and total fall back to '' and 0.00.
  expect(summarise(posted(1, {}))).toMatchObject({ title: '', count: 0, worth: '0.00' })
  expect(cardDataOf({})).toEqual({})
})
