// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import type { MyOfferItem } from '@/serve/order'
import { collector, seller } from './accounts'
import { reset } from './answer'
import './areas/offers'
import { createTestBackend } from './testBackend'
import { findThread } from './bargains'
import { findListing } from './listings'

// Vitest hoists this call above the imports, so the replacement is in place before any module
// loads the real one.
vi.mock('@/serve/request', () => import('./noRequests'))

const ask = createTestBackend()
/** A listing of the seller. */
const offerId = 800_027
/**
 * Requests identify their user by phone number.
 */
const phones: Record<number, string> = { [collector]: '13800000001', [seller]: '13800000002' }
const price = () => findListing(offerId).card.rmbPrice ?? 0

beforeEach(reset)

/**
 * Offers this share of the price; 0 agrees to the latest offer instead. Returns the result code, whether an order was created, and
 * the status of the latest offer.
 */
async function makeOffer(userId: number, share?: number) {
  // The backend accepts an answer only if it names the latest row. Before the first offer there is
  // no row, and the id stays undefined.
  const auctionOfferDetailID = findThread(offerId, collector)?.rows[0]?.auctionOfferDetailId
  const offerPrice = share && Math.round(price() * share)
  const reply = await ask(
    'POST',
    `/api/v3/bidorder/${share === 0 ? 'agreeBid' : 'postBid'}`,
    { auctionOfferID: offerId, auctionOfferDetailID, offerPrice },
    phones[userId],
  )
  return [
    reply.resultCode,
    Boolean((reply.data as { orderNo?: string } | undefined)?.orderNo),
    findThread(offerId, collector)?.rows[0]?.status,
  ]
}

test("offers outside the owner's limits are answered automatically, others are negotiated", async () => {
  expect(await makeOffer(collector, 0.4), 'refused').toEqual([200, false, 4])
  expect(await makeOffer(collector, 0.6), 'waits').toEqual([200, false, 0])
  expect(await makeOffer(seller, 0.8), 'countered').toEqual([200, false, 1])
  expect(await makeOffer(collector, 0), 'agreed').toEqual([200, true, 2])
  expect((await makeOffer(collector, 0.9))[0], 'sold').toBe(500)
  reset()
  expect(await makeOffer(collector, 0.95), 'accepted').toEqual([200, true, 2])
})

test('both sides find the negotiation in their lists of offers, with the latest answer', async () => {
  // Returns a function, so that the same list can be read again after each step.
  const read = (path: string, userId: number) => async () => {
    const { data } = await ask('POST', `/api/v3/bidorder/${path}`, { page: 1, pageSize: 40 }, phones[userId])
    const row = (data as { items: MyOfferItem[] }).items.find((item) => item.auctionOfferId === offerId && item.offerUserId === collector)
    return row && [row.offerStatus, row.ownerResponse?.offerStatus]
  }
  const [made, received] = [read('mySelfOfferOut', collector), read('mySelfOfferIn', seller)]
  expect(await made()).toBeUndefined()
  await makeOffer(collector, 0.6)
  expect([await made(), await received()]).toEqual([
    [0, undefined],
    [0, undefined],
  ])
  await makeOffer(seller, 0.8)
  // The buyer's own row keeps status 0; only the answer changes, from countered (1) to agreed (2).
  expect(await made()).toEqual([0, 1])
  await makeOffer(collector, 0)
  expect([await made(), await received()]).toEqual([
    [0, 2],
    [0, 2],
  ])
})

// Offers of 0.6 stay open, so neither a sale nor a refusal interferes. The seller needn't answer
// in between.
test('a buyer can make at most five offers', async () => {
  for (let i = 0; i < 5; i++) await makeOffer(collector, 0.6)
  expect((await makeOffer(collector, 0.6))[0]).toBe(500)
})
