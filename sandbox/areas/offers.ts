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
  if (data.fromPage === 'search') rememberWords({ userId }, data)
  const found = findListings(data, userId)
  return { item: cutPage(found, data), total: found.length }
})
answer(orderApi.removeQuoteItem, (asked) => {
  const { ownerId, card, offerId } = findListing(Number(asked.params.offerId))
  const present = cards.get(card.cabinetId)
  if (ownerId !== requireUser(asked).userId || present?.offerId !== offerId) return fail(500, '商品不存在')
  present.status = 0
})
answer(orderApi.getCardShare, ({ params }) => ({ cabinetId: Number(params.cabinetId) }))

// Negotiations

answer(orderApi.getQuoteBidHist, (asked) => {
  const { userId } = requireUser(asked)
  const { auctionOfferID, buyerUserId } = asked.data
  const isOwner = findListing(auctionOfferID).ownerId === userId
  return cutPage(findThread(auctionOfferID, isOwner ? Number(buyerUserId) : userId)?.rows ?? [], asked.data)
})
answer(orderApi.quoteBid, (asked) => bid(requireUser(asked).userId, asked.data))
answer(orderApi.quoteAgree, (asked) => agree(requireUser(asked).userId, asked.data))
answer(orderApi.queryOwnerEbayOffer, (asked) => {
  const found = ebayOffersFor(Number(asked.data.offerId), requireUser(asked).userId)
  return { data: cutPage(found, asked.data), total: found.length }
})
/** Visible to everybody, but without the owner's answers. */
answer(cabinetApi.queryEbayOfferDetail, ({ data }) => {
  const found = ebayOffersOf(Number(data.offerId))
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
answer(orderApi.queryEbayAndOwnerSessionOffer, (asked) => {
  const { auctionOfferId, auctionOfferDetailId } = asked.data
  const offer = ebayOffersFor(Number(auctionOfferId), requireUser(asked).userId).find(
    ({ auctionOfferDetailID }) => auctionOfferDetailID === Number(auctionOfferDetailId),
  )
  return { data: offer?.entries ?? [] }
})

answer(orderApi.myGetQuoteList, (asked) => ({
  items: cutPage(
    offersReceived(requireUser(asked).userId).filter(({ title = '' }) => hasWords(title, asked.data.keywords ?? '')),
    asked.data,
  ),
}))
answer(orderApi.mySendQuoteList, (asked) => ({
  items: cutPage(
    offersMade(requireUser(asked).userId).filter(({ title = '' }) => hasWords(title, asked.data.keywords ?? '')),
    asked.data,
  ),
}))

// Actions of other users. Owners must pass the `buyerId`.

interface OfferDeed {
  offerId: number
  buyerId?: number
  price?: number
}

const answerTo = (userId: number, { offerId, buyerId = userId }: OfferDeed) => ({
  auctionOfferID: offerId,
  auctionOfferDetailID: findThread(offerId, buyerId)?.rows[0]?.auctionOfferDetailId,
})

act<OfferDeed>('offer', ({ userId, data }) => bid(userId, { ...answerTo(userId, data), offerPrice: data.price }))
act<OfferDeed>('refuse offer', ({ userId, data }) => bid(userId, answerTo(userId, data)))
act<OfferDeed>('accept offer', ({ userId, data }) => agree(userId, answerTo(userId, data)))
act<{ offerId: number; hours: number }>('age offers', ({ data }) => ageThreads(data.offerId, data.hours))
act<{ offerId: number; price: number }>('offer on eBay', ({ data }) => offerOnEbay(data.offerId, data.price))
