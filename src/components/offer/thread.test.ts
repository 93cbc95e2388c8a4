import { expect, test } from 'vitest'
import type { OfferBid, OfferListing } from '@/serve/order'
import { isOfferLapsed, threadActions, type ThreadAction } from './thread'

const [owner, buyer, other] = [1, 2, 3]
const at = new Date('2026-01-10T12:00:00').getTime() / 1000
const fresh = '2026-01-10 11:00:00'
const old = '2026-01-09 10:00:00'

const row = (userId: number, status: number, createdAt = fresh): OfferBid => ({ auctionOfferDetailId: 1, userId, price: 80, createdAt, status })
const answers: ThreadAction[] = ['counter', 'refuse', 'agree']
const sold = { orderStatus: 1, orderNo: '5', winnerUserId: buyer }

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
  [buyer, [row(buyer, 2)], ['pay'], sold],
  [buyer, [row(owner, 2)], ['payAgreed'], sold],
  [buyer, [row(owner, 2)], ['order'], { ...sold, orderStatus: 3 }],
  [buyer, [row(owner, 1)], [], { orderStatus: -100 }],
])('%i with %j may %j', (me, rows, actions, listing = {}) => {
  const shown = { offerId: 7, cabinetId: 8, itemOwnerId: owner, orderStatus: 0, ...listing }
  expect(threadActions({ listing: shown, rows, me, buyerId: me === owner ? buyer : undefined, offerExpired: 24, now: at })).toEqual(actions)
})

test.each([
  ['2026-01-09 11:01:00', false],
  ['2026-01-09 11:00:00', true],
  ['2026-01-11 11:00:00', false],
  [undefined, false],
])('an offer of %s has lapsed: %s', (createdAt, lapsed) => expect(isOfferLapsed(createdAt, 24, at)).toBe(lapsed))
