/*
 * Derives sample offer threads from the current listings instead of storing them. Each request
 * finds listings, filters them by title, gives them a buyer and a stage, and then cuts the page.
 */
import { orderApi, type MyOfferItem, type OfferListing } from '@/serve/order'
import { collector, requireUser, seller } from '../accounts'
import { answer, cutPage, now, timeText } from '../answer'
import { hasWords } from '../cards'
import { findListings } from '../listings'

// The offers that somebody has received or made.

const hour = 3_600_000

/** How threads can stand, one after the other. */
const stages: Partial<MyOfferItem>[] = [
  {},
  { ownerResponse: { offerPrice: 95, offerStatus: 1, offerCreatedAt: timeText(now() - hour) } },
  { ownerResponse: { offerStatus: 3, offerCreatedAt: timeText(now() - hour) } },
  { offerStatus: 2, orderStatus: 1 },
  { offerCreatedAt: timeText(now() - 30 * hour) },
]

/**
 * The stage is spread last, so it overrides the defaults: the fifth thread was offered 30 hours
 * ago, not 2. Stages repeat after five threads, and `bidCnt` runs through 1, 2, 3. Both follow the
 * position after the keyword filter.
 */
const listThreads = (found: OfferListing[], buyerOf: (listing: OfferListing) => number, keywords = ''): MyOfferItem[] =>
  found
    .filter(({ title = '' }) => hasWords(title, keywords))
    .map((listing, i) => ({
      ...listing,
      auctionOfferId: listing.offerId,
      offerUserId: buyerOf(listing),
      offerCreatedAt: timeText(now() - 2 * hour),
      offerPrice: 80,
      bidCnt: 1 + (i % 3),
      ...stages[i % stages.length],
    }))

answer(orderApi.myGetQuoteList, (asked) => {
  const { userId } = requireUser(asked)
  // The seller's own cards get the collector as buyer; for other owners the seller takes that
  // part.
  const received = findListings({ orderStatus: '0', itemOwnerId: userId }, userId)
  return { items: cutPage(listThreads(received, () => (userId === seller ? collector : seller), asked.data.keywords), asked.data) }
})
answer(orderApi.mySendQuoteList, (asked) => {
  const { userId } = requireUser(asked)
  // Users can't make offers for their own cards, so those are left out.
  const others = findListings({ orderStatus: '0' }, userId).filter(({ itemOwnerId }) => itemOwnerId !== userId)
  return { items: cutPage(listThreads(others, () => userId, asked.data.keywords), asked.data) }
})
