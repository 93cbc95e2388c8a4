/*
 * Keeps cards that are open to offers as listings, and answers searches over them. A listing comes
 * from `openListing` with the owner's terms, or `allListings` creates it with sample terms when it
 * meets a card that has an offer id but no listing. It holds a copy of the card, while its sale is
 * read from the orders whenever `describeListing` runs. A search therefore filters the stored
 * listings first, then describes them for the viewer, and only then filters by state and sorts.
 */
import type { CabinetCard } from '@/serve/cabinet'
import { ListedOn, OfferType, OrderStatus, type OfferListing, type OfferSearchBody, type QuoteListingBody } from '@/serve/order'
import { CardStatus, CardType } from '@/serve/records/cabinet'
import { toFen } from '@/utils/money'
import { fail, now, state, getOrCreate, timeText } from './answer'
import { cards } from './cabinets'
import { matchesChoice, hasWords } from './cards'
import { isFavourite } from './favourites'
import { orders } from './orders'
import { usdRate } from './money'
import { saleOf } from './orders/deals'

// Cards listed for offers. A listing remains after its sale, when the card has a new owner.

type Terms = Partial<Omit<QuoteListingBody, 'cabinetId'>>

/**
 * `ownerId` and `card` are fixed when the card is listed, so the seller and the title outlast a
 * sale. For the present owner or status, read `cards` by `cabinetId`.
 */
export interface Listing {
  offerId: number
  ownerId: number
  card: CabinetCard
  terms: Terms
  /** Time in ms. */
  end: number
}

/**
 * Keyed by offer id, so one card can have several listings over time. `findListedCard` relies on
 * the order of insertion to get the latest.
 */
const listings = state(() => new Map<number, Listing>())
const day = 86_400_000

function createListing(card: CabinetCard, offerId: number, terms: Terms): Listing {
  // The copy matters: `acceptGift`, for one, changes the owner on the live card object, which must
  // not alter the listing. The duration comes from the terms, then the card, then 30 days; 7 days
  // add 604,800,000 ms.
  return { offerId, ownerId: card.userId, card: { ...card }, terms, end: now() + (terms.onLineDay ?? card.onLineDay ?? 30) * day }
}

/** Adds a listing with the owner's terms. */
export const openListing = (card: CabinetCard, terms: Terms) =>
  void (card.offerId && listings.set(card.offerId, createListing(card, card.offerId, terms)))

/** Terms of the sample listings. Two thirds take offers: they refuse below 50% of the price and accept above 90%. */
function seedTerms({ rmbPrice = 0 }: CabinetCard, offerId: number): Terms {
  // A price of 200 yuan is 20,000 fen: offers below 10,000 are refused, and the limit for instant
  // acceptance is 18,000. Offer ids divisible by 3 have a fixed price instead; 800,017 leaves 1,
  // so the eBay listing takes offers.
  const fen = toFen(rmbPrice)
  return {
    onLineToEbayShop: offerId === ebayListing ? ListedOn.both : ListedOn.app,
    ...(offerId % 3
      ? { offerType: OfferType.open, refuseRmbPriceFen: Math.round(fen * 0.5), instantRmbPriceFen: Math.round(fen * 0.9) }
      : { offerType: OfferType.fixed }),
    ...(offerId === ebayListing && {
      ebayOfferType: OfferType.open,
      ebayRmbPriceFen: 5000,
      ebayRefuseRmbPriceFen: 2000,
      ebayInstantRmbPriceFen: 4800,
    }),
  }
}
/** A listing of the collector that is also on eBay. */
export const ebayListing = 800_017

/**
 * Completes the map before returning it, so code that needs every listing must call this rather
 * than read `listings`. Terms set by `openListing` are kept, since the sample terms are made only
 * for an offer id without an entry.
 */
export function allListings(): Listing[] {
  for (const card of cards.values()) {
    const { type, offerId } = card
    if (type === CardType.forOffers && offerId) getOrCreate(listings, offerId, () => createListing(card, offerId, seedTerms(card, offerId)))
  }
  return [...listings.values()]
}

/** Returns a card as it was listed. The buyer may have hidden it since. */
export const findListedCard = (cabinetId: number) => [...listings.values()].findLast(({ card }) => card.cabinetId === cabinetId)?.card

/**
 * Goes through `allListings`, so that a sample listing is found even if no search has run yet.
 */
export const findListing = (offerId: number) => allListings().find((listing) => listing.offerId === offerId) ?? fail(500, '商品不存在')

/**
 * State 0 is left for listings without an order. An order status that is absent here is reported
 * as 2 by `describeSale`.
 */
const stateOfSale: Partial<Record<OrderStatus, number>> = {
  [OrderStatus.unpaid]: 1,
  [OrderStatus.paid]: 2,
  [OrderStatus.shipped]: 3,
  [OrderStatus.done]: 4,
  [OrderStatus.cancelled]: 5,
}

/**
 * Without an order the result has no `orderNo`, which is how `describeListing` knows that the card
 * is unsold.
 */
function describeSale(offerId: number): Partial<OfferListing> {
  const order = orders.get(saleOf(offerId) ?? '')
  if (!order) return { orderStatus: 0 }
  return {
    orderStatus: stateOfSale[order.status] ?? 2,
    orderNo: order.orderNo,
    winnerUserId: order.buyerId,
    finalPrice: order.buyerPay / 100,
  }
}

/** Removes the Chinese words of a title. */
const englishOf = (title = '') =>
  title
    .split(' ')
    .filter((word) => !/[\u4e00-\u9fff]/.test(word))
    .join(' ')

/**
 * Keeps an unset amount undefined, where a plain division would give NaN; 4800 becomes 48.
 */
const yuan = (fen: number | undefined) => (fen === undefined ? undefined : fen / 100)

/** Limits for automatic answers, visible only to the owner. */
const describeLimits = ({ refuseRmbPriceFen, instantRmbPriceFen, ebayRefuseRmbPriceFen, ebayInstantRmbPriceFen }: Terms) => ({
  refuseRmbPriceFen,
  instantRmbPriceFen,
  refuseRmbPrice: yuan(refuseRmbPriceFen),
  instantRmbPrice: yuan(instantRmbPriceFen),
  ebayRefuseRmbPrice: yuan(ebayRefuseRmbPriceFen),
  ebayInstantRmbPrice: yuan(ebayInstantRmbPriceFen),
})

/** Number of offers by listing, maintained by `bargains.ts`. */
export const offerCounts = state(() => new Map<number, number>())

export function describeListing({ offerId, ownerId, card, terms, end }: Listing, viewer: number): OfferListing {
  const { cabinetId, title, imgs, extImgs, rmbPrice, wareCabinetId, jsonData, onLineDay = 30 } = card
  const { offerType, onLineToEbayShop = ListedOn.app, ebayOfferType, ebayRmbPriceFen } = terms
  // The live card, in contrast to the copy in the listing. An unsold listing counts as deleted if
  // this card is gone, carries another offer id or is no longer listed. With an order the test is
  // skipped, because the buyer may have changed the card.
  const current = cards.get(cabinetId)
  const sale = describeSale(offerId)
  return {
    offerId,
    cabinetId,
    itemOwnerId: ownerId,
    title,
    imgs,
    extImgs,
    rmbPrice,
    offerType,
    isDeleted: Number(!sale.orderNo && (current?.offerId !== offerId || current.status !== CardStatus.listed)),
    bidCnt: offerCounts.get(offerId) ?? 0,
    listFlag: onLineToEbayShop,
    onLineDay: terms.onLineDay ?? onLineDay,
    expirationAt: timeText(end),
    isFavorite: isFavourite(viewer, cabinetId),
    wareHousingId: wareCabinetId,
    wareCabinetId,
    jsonData: JSON.stringify(jsonData ?? {}),
    ...(onLineToEbayShop !== ListedOn.app && {
      ebayOfferType,
      ebayRmbPrice: yuan(ebayRmbPriceFen),
      eBayRmbPrice: yuan(ebayRmbPriceFen),
      ebayItemId: String(offerId),
      ebayItemOrderStatus: 1,
      enTitle: englishOf(title),
      usdRate,
    }),
    ...(viewer === ownerId && describeLimits(terms)),
    ...sale,
  }
}

/**
 * Keyed by `sortType`. A listing stores no creation time, so the offer id takes its place, and a
 * higher id counts as newer.
 */
const measures = {
  bid_cnt: ({ bidCnt = 0 }: OfferListing) => bidCnt,
  expiration_at: ({ expirationAt = '' }: OfferListing) => Date.parse(expirationAt),
  create_at: ({ offerId }: OfferListing) => offerId,
  rmb_price: ({ rmbPrice = 0 }: OfferListing) => rmbPrice,
}

/**
 * `orderStatus` is a list such as "0,1", for unsold and unpaid. Without it the result is empty,
 * because the only state to compare with is then an empty string.
 */
export function findListings(
  { orderStatus = '', itemOwnerId, keyword, sportId, listFlag, ...search }: Partial<OfferSearchBody>,
  viewer: number,
): OfferListing[] {
  const { priceMin = 0, priceMax = Infinity, sign, rc, isGrade, sortType, ascSort } = search
  // In yuan for both sources: an eBay price of 5000 fen counts as 50. A missing price counts as 0,
  // so any `priceMin` above 0 excludes it.
  const priceOf = ({ card, terms }: Listing) => (listFlag ? yuan(terms.ebayRmbPriceFen) : card.rmbPrice) ?? 0
  // Criteria that are absent or empty are skipped, and the others must all hold. Within the
  // keywords, or within a list of sport ids, one match is enough.
  const isWanted = (listing: Listing) => {
    const { ownerId, card, terms } = listing
    return (
      (!itemOwnerId || ownerId === itemOwnerId) &&
      (!listFlag || listFlag.split(',').includes(String(terms.onLineToEbayShop ?? ListedOn.app))) &&
      (!keyword?.length || keyword.some((words) => hasWords(card.title ?? '', words))) &&
      (!sportId || sportId.split(',').includes(String(card.sportId))) &&
      priceOf(listing) >= priceMin &&
      priceOf(listing) <= priceMax &&
      matchesChoice(sign, Boolean(card.auto)) &&
      matchesChoice(rc, Boolean(card.rc)) &&
      matchesChoice(isGrade, Boolean(card.grade))
    )
  }
  const states = orderStatus.split(',')
  // Deletion and the state of the sale exist only in the description, hence the second filter
  // after `map`.
  const found = allListings()
    .filter(isWanted)
    .map((listing) => describeListing(listing, viewer))
    .filter((listing) => !listing.isDeleted && states.includes(String(listing.orderStatus)))
  const measure = sortType && measures[sortType]
  // Descending unless `asc` is asked for. Listings with equal measures keep their order, and
  // without a known `sortType` all stay in the order of the map.
  return measure ? found.toSorted((a, b) => (measure(a) - measure(b)) * (ascSort === 'asc' ? 1 : -1)) : found
}
