/*
 * Connects requests about cards listed for offers to the listings and to the bargaining functions,
 * which hold the threads. Owner and buyer use the same requests; which side the user is on follows
 * from the listing's owner. The actions at the end play the other side through the same `bid` and
 * `agree`, first looking up the offer they answer.
 */
import { cabinetApi } from '@/serve/cabinet'
import { orderApi } from '@/serve/order'
import { requireUser } from '../accounts'
import { act, answer, cutPage, fail } from '../answer'
import { ageThreads, agree, bid, ebayOffersFor, ebayOffersOf, findThread, offerOnEbay, offersMade, offersReceived } from '../bargains'
import { cards } from '../cabinets'
import { hasWords } from '../cards'
import { describeListing, findListing, findListings } from '../listings'
import { rememberWords } from '../searchWords'

// Cards listed for offers, and their negotiations.

answer(orderApi.getQuoteCardDetail, ({ params, userId }) => describeListing(findListing(Number(params.offerId)), userId))
answer(orderApi.searchQuoteBidorderItem, ({ data, userId }) => {
  // Only searches typed on the search page are remembered, not other uses of this list.
  if (data.fromPage === 'search') rememberWords({ userId }, data)
  const found = findListings(data, userId)
  return { item: cutPage(found, data), total: found.length }
})
answer(orderApi.removeQuoteItem, (request) => {
  const { ownerId, card, offerId } = findListing(Number(request.params.offerId))
  const present = cards.get(card.cabinetId)
  // The card must still carry this very offer. If it has since been listed under another
  // `offerId`, an old page can't take the new listing down.
  if (ownerId !== requireUser(request).userId || present?.offerId !== offerId) return fail(500, '商品不存在')
  present.status = 0
})
answer(orderApi.getCardShare, ({ params }) => ({ cabinetId: Number(params.cabinetId) }))

// Negotiations

answer(orderApi.getQuoteBidHist, (request) => {
  const { userId } = requireUser(request)
  const { auctionOfferID, buyerUserId } = request.data
  // Only the owner chooses a thread by `buyerUserId`. For anybody else that field is ignored and
  // their own thread is read. Without a thread, the page is cut from an empty list.
  const isOwner = findListing(auctionOfferID).ownerId === userId
  return cutPage(findThread(auctionOfferID, isOwner ? Number(buyerUserId) : userId)?.rows ?? [], request.data)
})
answer(orderApi.quoteBid, (request) => bid(requireUser(request).userId, request.data))
answer(orderApi.quoteAgree, (request) => agree(requireUser(request).userId, request.data))
answer(orderApi.queryOwnerEbayOffer, (request) => {
  const found = ebayOffersFor(Number(request.data.offerId), requireUser(request).userId)
  return { data: cutPage(found, request.data), total: found.length }
})
/** Visible to everybody, but without the owner's answers. */
answer(cabinetApi.queryEbayOfferDetail, ({ data }) => {
  const found = ebayOffersOf(Number(data.offerId))
  // The fields are picked by name, so anything else an offer holds, such as its `entries`, stays
  // out of the answer.
  return {
    data: cutPage(found, data).map(({ auctionOfferDetailID, ebayName, ebayTimeStamp, ebayOfferUsdPrice }) => ({
      auctionOfferDetailID,
      ebayName,
      ebayTimeStamp,
      ebayOfferUsdPrice,
    })),
    total: found.length,
  }
})
answer(orderApi.queryEbayAndOwnerSessionOffer, (request) => {
  const { auctionOfferId, auctionOfferDetailId } = request.data
  // Both ids are converted to numbers, because the strict comparison would never match a string.
  const offer = ebayOffersFor(Number(auctionOfferId), requireUser(request).userId).find(
    ({ auctionOfferDetailID }) => auctionOfferDetailID === Number(auctionOfferDetailId),
  )
  // An unknown offer gives an empty session, not an error.
  return { data: offer?.entries ?? [] }
})

answer(orderApi.myGetQuoteList, (request) => ({
  items: cutPage(
    offersReceived(requireUser(request).userId).filter(({ title = '' }) => hasWords(title, request.data.keywords ?? '')),
    request.data,
  ),
}))
answer(orderApi.mySendQuoteList, (request) => ({
  items: cutPage(
    offersMade(requireUser(request).userId).filter(({ title = '' }) => hasWords(title, request.data.keywords ?? '')),
    request.data,
  ),
}))

// Actions of other users. Owners must pass the `buyerId`.

interface OfferAction {
  offerId: number
  /**
   * Selects the thread. Buyers can omit it, since the acting user is the default.
   */
  buyerId?: number
  /**
   * Read only by the 'offer' action.
   */
  price?: number
}

/**
 * Takes the first row of the thread as the offer to answer. Before a buyer's first offer there is
 * no thread, and the detail id stays undefined.
 */
const latestOfferOf = (userId: number, { offerId, buyerId = userId }: OfferAction) => ({
  auctionOfferID: offerId,
  auctionOfferDetailID: findThread(offerId, buyerId)?.rows[0]?.auctionOfferDetailId,
})

act<OfferAction>('offer', ({ userId, data }) => bid(userId, { ...latestOfferOf(userId, data), offerPrice: data.price }))
// A refusal is a bid without a price.
act<OfferAction>('refuse offer', ({ userId, data }) => bid(userId, latestOfferOf(userId, data)))
act<OfferAction>('accept offer', ({ userId, data }) => agree(userId, latestOfferOf(userId, data)))
// This action and the next ignore the acting user: they change the listing's offers directly.
act<{ offerId: number; hours: number }>('age offers', ({ data }) => ageThreads(data.offerId, data.hours))
act<{ offerId: number; price: number }>('offer on eBay', ({ data }) => offerOnEbay(data.offerId, data.price))
