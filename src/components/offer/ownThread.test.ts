/*
 * Checks how a thread of offers appears in the lists of both sides: its state, its remaining time
 * and the order of its prices. One base thread, an hour old on a listing with two days left, is
 * varied by small changes. The current time is passed in, so the results don't depend on the
 * clock.
 */
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import type { MyOfferItem } from '@/serve/order'
import { ownThreadEnd, ownThreadPrices, ownThreadState, type OwnThreadState } from './ownThread'

const now = dayjs('2026-12-23 12:00:00').unix()
/**
 * Negative hours lie in the future: `ago(-48)` is two days from `now`.
 */
const ago = (hours: number) => dayjs.unix(now - hours * 3600).format('YYYY-MM-DD HH:mm:ss')
const thread = (change: Partial<MyOfferItem> = {}): MyOfferItem => ({ auctionOfferId: 1, offerUserId: 2, offerCreatedAt: ago(1), offerPrice: 80, expirationAt: ago(-48), ...change })
/**
 * Status 1 is a counter-offer, 2 an agreement and 3 a refusal; `more` comes last and can replace
 * the time or price.
 */
const answer = (offerStatus: number, more = {}) => ({ ownerResponse: { offerPrice: 100, offerStatus, offerCreatedAt: ago(1), ...more } })
const ebay = { ebayItemId: 'e1', offerUserId: 9 }

// Without `buyer`, both sides must see the same state. The order of the checks matters: an
// agreement goes before the order status, and a waiting eBay offer before the age limit. Ages are
// cut to whole hours, so 24.5 counts as 24 and is still within the limit, while 25 is not. The
// later of offer and answer sets the age.
test.each<[what: string, change: Partial<MyOfferItem>, owner: OwnThreadState, buyer?: OwnThreadState, hasEnd?: boolean]>([
  ['a new offer', {}, 'mine', 'theirs'],
  ['a counter-offer', answer(1), 'theirs', 'mine'],
  ['a refusal', answer(3), 'refused'],
  ['an agreement of the owner', { ...answer(2), orderStatus: 1 }, 'agreed'],
  ['an agreement whose order was cancelled', { offerStatus: 2, orderStatus: 5 }, 'cancelled'],
  ['a card sold to somebody else', { orderStatus: 2 }, 'ended'],
  ['a removed listing', { orderStatus: -100 }, 'ended'],
  ['24 hours and a half', { offerCreatedAt: ago(24.5) }, 'mine', 'theirs'],
  ['25 hours', { offerCreatedAt: ago(25) }, 'lapsed'],
  ['an old offer with a new answer', { offerCreatedAt: ago(40), ...answer(1) }, 'theirs', 'mine'],
  ['an answer at no readable time', { ...answer(1, { offerCreatedAt: 'soon' }) }, 'theirs', 'mine'],
  ['a listing that has run out', { expirationAt: ago(1) }, 'lapsed'],
  ['a listing that ran out before the eyes of the user', {}, 'ended', 'ended', true],
  ['an eBay offer that waits, however old', { ...ebay, isNeedAnswer: true, offerCreatedAt: ago(99) }, 'mine', 'theirs'],
  ['an eBay offer that does not wait', { ...ebay, ...answer(3) }, 'quiet'],
])('%s', (_, change, owner, buyer = owner, hasEnd = false) => {
  // The owner's view comes first, then the buyer's.
  const states = [true, false].map((received) => ownThreadState(thread(change), { received, offerExpired: 24, hasEnd }, now))
  expect(states).toEqual([owner, buyer])
})

test('time is left only while somebody can still answer', () => {
  const ends = [{}, { offerCreatedAt: ago(25) }, { offerStatus: 2 }, { orderStatus: 2 }, { expirationAt: '' }].map((change) => ownThreadEnd(thread(change), { received: true, offerExpired: 24 }, now))
  // An open thread ends with its listing, 48 hours ahead, not 24 hours after the last offer.
  expect(ends).toEqual([now + 48 * 3600, 0, 0, 0, 0])
})

test('the price that the state is about comes first, that of eBay in dollars', () => {
  // At the default rate of 8, an eBay offer of 80 yuan without a dollar price is shown as $10.
  const named = (change: Partial<MyOfferItem>, state: OwnThreadState, received: boolean, rate = 8) =>
    ownThreadPrices(thread(change), state, received, rate).map(({ name, sign, amount }) => `${name} ${sign}${amount}`)
  expect(named({}, 'mine', true)).toEqual(['对方报价 ￥80'])
  // The owner waits for a reply to the counter-offer, so that price leads, though the buyer's
  // offer came earlier.
  expect(named(answer(1), 'theirs', true)).toEqual(['我的报价 ￥100', '对方报价 ￥80'])
  expect(named(answer(1), 'mine', false)).toEqual(['对方报价 ￥100', '我的报价 ￥80'])
  // A refusal with price 0 names no amount, so only the buyer's own offer is listed.
  expect(named(answer(3, { offerPrice: 0 }), 'refused', false)).toEqual(['我的报价 ￥80'])
  expect(named({ ...ebay, offerUsdPrice: 12.5 }, 'mine', true)).toEqual(['对方报价 $12.5'])
  expect(named(ebay, 'mine', true)).toEqual(['对方报价 $10'])
  // Without a rate there is nothing to divide by, and the yuan stay.
  expect(named(ebay, 'mine', true, 0)).toEqual(['对方报价 ￥80'])
})
