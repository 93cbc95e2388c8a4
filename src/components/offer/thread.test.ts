/*
 * Checks the bargaining rules for a listing: what each side may do in a thread, why a price can't
 * be sent any more, and how a thread appears in the lists of offers. The first half builds whole
 * threads with `row` and `thread`, the second builds list entries with `item` and `answer`.
 * Functions that depend on time receive it as an argument, so results don't change with the day of
 * the run.
 */
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import type { MyOfferItem, OfferBid, OfferListing } from '@/serve/order'
import {
  entryEnding,
  isOfferLapsed,
  ownThreadEnd,
  ownThreadPrices,
  ownThreadState,
  threadActions,
  type OwnThreadState,
  type ThreadAction,
} from './thread'

const [owner, buyer, other] = [1, 2, 3]
const at = new Date('2026-01-10T12:00:00').getTime() / 1000
const fresh = '2026-01-10 11:00:00'
/**
 * 26 hours before `at`, so an offer from then has lapsed under the 24-hour limit.
 */
const old = '2026-01-09 10:00:00'

const row = (userId: number, status: number, createdAt = fresh): OfferBid => ({
  auctionOfferDetailId: 1,
  userId,
  price: 80,
  createdAt,
  status,
})
const answers: ThreadAction[] = ['counter', 'refuse', 'agree']
/**
 * An unpaid order won by `buyer`. A sold listing without `winnerUserId` allows no action, and
 * paying or viewing needs `orderNo`.
 */
const sold = { orderStatus: 1, orderNo: '5', winnerUserId: buyer }

/**
 * `listing` is spread last so that a case can override the defaults. `threadActions` returns
 * nothing without a `cabinetId`.
 */
const thread = (me: number, rows: OfferBid[], listing: Partial<OfferListing>) => ({
  listing: { offerId: 7, cabinetId: 8, itemOwnerId: owner, orderStatus: 0, expirationAt: '2026-01-20 12:00:00', ...listing },
  rows,
  me,
  buyerId: me === owner ? buyer : undefined,
  offerExpired: 24,
  now: at,
})

// Statuses 1 and 3 are pending, 2 is an agreement. Only the viewer's own rows use up the limit:
// five of them leave max(0, 5 - 5) = 0 offers, so `bargainOn` becomes `usedUp`, while `agree`
// stays because it asks for no price. A sold listing skips the expiry check, so an agreed buyer
// can still pay after `expirationAt`.
test.each<[me: number, rows: OfferBid[], actions: ThreadAction[], listing?: Partial<OfferListing>]>([
  [owner, [], answers],
  [owner, [row(owner, 1)], []],
  [owner, [row(owner, 3)], []],
  [owner, [row(owner, 4)], answers],
  [owner, [row(buyer, 0)], answers],
  [owner, [row(buyer, 1)], []],
  [owner, [row(buyer, 3)], answers],
  [owner, [row(buyer, 0, old)], []],
  [owner, [row(buyer, 2)], ['order'], sold],
  [owner, [row(buyer, 2)], []],
  [owner, [row(buyer, 0)], [], { ...sold, winnerUserId: other }],
  [buyer, [], ['offer']],
  [buyer, [row(buyer, 0)], []],
  [buyer, [row(buyer, 0, old)], ['offerAgain']],
  [buyer, [row(owner, 1)], ['bargainOn', 'agree']],
  [buyer, [row(owner, 3)], ['bargainOn', 'agree']],
  [buyer, [row(owner, 4)], ['offer']],
  [buyer, [row(owner, 1), ...Array<OfferBid>(5).fill(row(buyer, 0))], ['usedUp', 'agree']],
  [buyer, [row(owner, 4), ...Array<OfferBid>(5).fill(row(buyer, 0))], ['usedUp']],
  [buyer, Array<OfferBid>(5).fill(row(buyer, 0, old)), ['usedUp']],
  [buyer, [row(owner, 1)], [], { isDeleted: 1 }],
  [buyer, [row(buyer, 2)], ['pay'], sold],
  [buyer, [row(owner, 2)], ['payAgreed'], sold],
  [buyer, [row(owner, 2)], ['order'], { ...sold, orderStatus: 3 }],
  [buyer, [row(owner, 1)], [], { orderStatus: -100 }],
  [buyer, [row(owner, 1)], [], { expirationAt: fresh }],
  [buyer, [row(owner, 2)], ['payAgreed'], { ...sold, expirationAt: fresh }],
  [buyer, [row(buyer, 0, old)], [], { ...sold, winnerUserId: other }],
  [buyer, [row(buyer, 0, old)], ['order'], sold],
])('%i with %j may %j', (me, rows, actions, listing = {}) => expect(threadActions(thread(me, rows, listing))).toEqual(actions))

// The reasons have an order: an agreement comes before the end of the listing, which comes before
// the author of the latest row. The agreed row therefore doesn't report its sold listing.
test.each<[me: number, latest: OfferBid, why: string, listing?: Partial<OfferListing>]>([
  [buyer, row(owner, 1), ''],
  [buyer, row(buyer, 0), '您已在其他设备上报价'],
  [buyer, row(buyer, 2), '双方已达成一致', sold],
  [buyer, row(owner, 1), '商品已售出', { ...sold, winnerUserId: other }],
  [buyer, row(owner, 1), '商品已结束', { expirationAt: fresh }],
  [owner, row(buyer, 0, old), '对方的报价已失效'],
])('the reason why %i cannot send a price after %j is "%s"', (me, latest, why, listing = {}) =>
  expect(entryEnding(thread(me, [latest], listing))).toBe(why),
)

// Ages are floored to whole hours and must exceed 24: 24 h 59 min counts as 24 and still stands,
// 25 h has lapsed.
test.each([
  ['2026-01-09 11:01:00', false],
  ['2026-01-09 11:00:00', true],
  ['2026-01-11 11:00:00', false],
  [undefined, false],
])('an offer made at %s has lapsed: %s', (createdAt, lapsed) => expect(isOfferLapsed(createdAt, 24, at)).toBe(lapsed))

// Lists of the user's offers

const now = dayjs('2026-12-23 12:00:00').unix()
const ago = (hours: number) => dayjs.unix(now - hours * 3600).format('YYYY-MM-DD HH:mm:ss')
const item = (change: Partial<MyOfferItem> = {}): MyOfferItem => ({
  auctionOfferId: 1,
  offerUserId: 2,
  offerCreatedAt: ago(1),
  offerPrice: 80,
  expirationAt: ago(-48),
  ...change,
})
const answer = (offerStatus: number, more = {}) => ({ ownerResponse: { offerPrice: 100, offerStatus, offerCreatedAt: ago(1), ...more } })
const ebay = { ebayItemId: 'e1', offerUserId: 9 }

// Without `made`, both sides must see the same state. eBay threads are decided before age and
// refusal, so one of 99 hours can still wait for an answer. Age counts from the newer offer of the
// two sides: 40 hours with an answer from one hour ago is still open.
test.each<[what: string, change: Partial<MyOfferItem>, received: OwnThreadState, made?: OwnThreadState, hasEnd?: boolean]>([
  ['a new offer', {}, 'mine', 'theirs'],
  ['a counter-offer', answer(1), 'theirs', 'mine'],
  ['a refusal', answer(3), 'refused'],
  ['an agreement of the owner', { ...answer(2), orderStatus: 1 }, 'agreed', 'toPay'],
  ['a paid order', { ...answer(2), orderStatus: 2 }, 'agreed'],
  ['an agreement whose order was cancelled', { offerStatus: 2, orderStatus: 5 }, 'cancelled'],
  ['a card sold to somebody else', { orderStatus: 2 }, 'ended'],
  ['a removed listing', { orderStatus: -100 }, 'ended'],
  ['an offer made 24.5 hours ago', { offerCreatedAt: ago(24.5) }, 'mine', 'theirs'],
  ['an offer made 25 hours ago', { offerCreatedAt: ago(25) }, 'lapsed'],
  ['an old offer with a new answer', { offerCreatedAt: ago(40), ...answer(1) }, 'theirs', 'mine'],
  ['an answer with an invalid time', { ...answer(1, { offerCreatedAt: 'soon' }) }, 'theirs', 'mine'],
  ['a listing that has run out', { expirationAt: ago(1) }, 'lapsed'],
  ['a listing that ended while the user was watching', {}, 'ended', 'ended', true],
  ['an old eBay offer that still needs an answer', { ...ebay, isNeedAnswer: true, offerCreatedAt: ago(99) }, 'mine', 'theirs'],
  ['an eBay offer that needs no answer', { ...ebay, ...answer(3) }, 'quiet'],
])('the state of %s, for the owner and for the buyer', (_, change, received, made = received, hasEnd = false) => {
  const states = [true, false].map((isOwner) => ownThreadState(item(change), { received: isOwner, offerExpired: 24, hasEnd }, now))
  expect(states).toEqual([received, made])
})

test('a thread shows its remaining time only while somebody can answer', () => {
  const ends = [{}, { offerCreatedAt: ago(25) }, { offerStatus: 2 }, { orderStatus: 2 }, { expirationAt: '' }].map((change) =>
    ownThreadEnd(item(change), { received: true, offerExpired: 24 }, now),
  )
  expect(ends).toEqual([now + 48 * 3600, 0, 0, 0, 0])
})

test('the price that needs an answer comes first; eBay prices are in dollars', () => {
  const named = (change: Partial<MyOfferItem>, state: OwnThreadState, received: boolean, rate = 8) =>
    ownThreadPrices(item(change), state, received, rate).map(({ name, sign, amount }) => `${name} ${sign}${amount}`)
  expect(named({}, 'mine', true)).toEqual(['对方报价 ￥80'])
  // The state refers to the owner's answer, so 100 precedes 80.
  expect(named(answer(1), 'theirs', true)).toEqual(['我的报价 ￥100', '对方报价 ￥80'])
  expect(named(answer(1), 'mine', false)).toEqual(['对方报价 ￥100', '我的报价 ￥80'])
  expect(named(answer(3, { offerPrice: 0 }), 'refused', false)).toEqual(['我的报价 ￥80'])
  expect(named({ ...ebay, offerUsdPrice: 12.5 }, 'mine', true)).toEqual(['对方报价 $12.5'])
  // Without a dollar amount, 80 yuan at a rate of 8 become $10. A rate of 0 can't be divided by,
  // so the next check expects yuan.
  expect(named(ebay, 'mine', true)).toEqual(['对方报价 $10'])
  expect(named(ebay, 'mine', true, 0)).toEqual(['对方报价 ￥80'])
})
