/*
 * Runs the price negotiations about listed cards, both between users and with buyers on eBay. An
 * offer or an agreement first passes the check that the listing is still open, then goes to the
 * eBay offer with the given id or else to the buyer's thread. Each step in a thread adds a row at
 * its front, and a deal marks the front row as agreed and creates an order. The functions that
 * describe offers derive both sides' lists and the counters from these rows, so no separate
 * summary has to be kept up to date.
 */
import {
  AnswerStatus,
  BidStatus,
  ebayBuyer,
  ListedOn,
  OfferType,
  OrderStatus,
  SaleStatus,
  type EbayNegotiationEntry,
  type EbayOfferBid,
  type MyOfferItem,
  type OfferBid,
  type QuoteAgreeBody,
  type QuoteBidBody,
} from '@/serve/order'
import { CardStatus, CardType } from '@/serve/records/cabinet'
import { toFen } from '@/utils/money'
import { broker, collector, memberIds, seller } from './accounts'
import { fail, addSamples, nextId, now, state, timeText } from './answer'
import { cards, createCard } from './cabinets'
import { describeListing, ebayListing, allListings, findListing, offerCounts, openListing, type Listing } from './listings'
import { orders } from './orders'
import { sellOffer } from './orders/deals'
import './orders/seed'
import { describePerson } from './people'

// Negotiations about listed cards. Each buyer has a separate thread with the owner.

interface Thread {
  offerId: number
  buyerId: number
  /** The latest first. */
  rows: OfferBid[]
}

interface EbayOffer extends EbayOfferBid {
  offerId: number
  /** The latest first. */
  entries: EbayNegotiationEntry[]
}

const threads = state((): Thread[] => [])
const ebayOffers = state((): EbayOffer[] => [])

/**
 * Status of an offer that nobody has answered. `refused` is the status within a thread;
 * describeThread translates it to the `AnswerStatus` that clients get.
 */
const open = 0
const refused = 4
const maxOffers = 5
const hour = 3_600_000

export const findThread = (offerId: number, buyerId: number) =>
  threads.find((thread) => thread.offerId === offerId && thread.buyerId === buyerId)

/**
 * Returns the buyer's thread and creates an empty one if needed. Readers must therefore cope with
 * threads without rows.
 */
function threadFor(offerId: number, buyerId: number): Thread {
  const known = findThread(offerId, buyerId)
  if (known) return known
  threads.unshift({ offerId, buyerId, rows: [] })
  return threads[0] as Thread
}

/**
 * Puts a row in front, which makes it the one that the other side has to answer. The listing's
 * counter rises with each row, so an offer that is refused automatically counts twice.
 */
function addRow({ offerId, rows }: Thread, userId: number, price: number, status: number, description?: string) {
  const { nickName, credit } = describePerson(userId) ?? {}
  rows.unshift({
    auctionOfferDetailId: nextId(),
    userId,
    userNickName: nickName,
    userCredit: credit,
    price,
    createdAt: timeText(now()),
    description,
    status,
  })
  offerCounts.set(offerId, (offerCounts.get(offerId) ?? 0) + 1)
}

/**
 * Must run before any change to a negotiation. A listing whose end is exactly now has already
 * ended.
 */
function requireOpen(listing: Listing) {
  const { orderStatus, isDeleted } = describeListing(listing, 0)
  if (orderStatus) fail(500, '商品已售出')
  if (isDeleted) fail(500, '商品已下架')
  if (listing.end <= now()) fail(500, '商品已结束')
}

/** Finds the thread that the user answers. Fails if `rowId` isn't its latest row: the user has seen an outdated state. */
function findAnsweredThread(listing: Listing, userId: number, rowId?: number): Thread {
  // An owner can have threads with several buyers of one listing, so the row id has to tell which
  // is meant. A buyer has just one thread per listing.
  const isOwner = userId === listing.ownerId
  const thread = isOwner
    ? threads.find(
        ({ offerId, rows }) => offerId === listing.offerId && rows.some(({ auctionOfferDetailId }) => auctionOfferDetailId === rowId),
      )
    : threadFor(listing.offerId, userId)
  if (!thread) return fail(500, '报价不存在')
  // A buyer's first offer passes because an empty thread has no latest id and the request has none
  // either. An older row of the right thread fails here.
  if (thread.rows[0]?.auctionOfferDetailId !== rowId) fail(500, '报价已更新，请刷新后再操作')
  return thread
}

/**
 * Marks the latest row, whoever wrote it, so the row with the agreed price must already be in
 * front. Prices in rows are in yuan, but orders take fen.
 */
function concludeDeal({ offerId, buyerId, rows }: Thread, price: number) {
  if (rows[0]) rows[0].status = BidStatus.agreed
  return sellOffer(offerId, buyerId, toFen(price))
}

/**
 * An offer on eBay can be answered once, whether by accepting, countering or refusing. Without a
 * price the entry records a refusal.
 */
function answerEbay(offer: EbayOffer, userId: number, price?: number, description?: string) {
  if (!offer.isNeedAnswer) fail(500, '该报价已回复')
  offer.isNeedAnswer = false
  offer.entries.unshift({
    offerUserId: userId,
    ebayName: describePerson(userId)?.nickName,
    ebayOfferUsdPrice: price,
    offerCreatedAt: timeText(now()),
    description,
  })
}

/**
 * Gives undefined to everyone but the owner, and for ids that aren't eBay offers. The callers then
 * go on with the ordinary threads.
 */
const findEbayOffer = ({ offerId, ownerId }: Listing, userId: number, id?: number) =>
  userId === ownerId ? ebayOffers.find((offer) => offer.offerId === offerId && offer.auctionOfferDetailID === id) : undefined

/** Makes an offer or a counter-offer, or refuses an offer if no price is given. */
export function bid(
  userId: number,
  { auctionOfferID, auctionOfferDetailID, offerPrice, usdOfferPrice, offerDesc }: QuoteBidBody,
): { orderNo?: string } {
  const listing = findListing(auctionOfferID)
  requireOpen(listing)
  // Has to come before the search for a thread, which would fail because no thread contains the id
  // of an eBay offer.
  const ebayOffer = findEbayOffer(listing, userId, auctionOfferDetailID)
  if (ebayOffer) {
    answerEbay(ebayOffer, userId, usdOfferPrice, offerDesc ?? (usdOfferPrice ? undefined : '已拒绝'))
    return {}
  }
  const thread = findAnsweredThread(listing, userId, auctionOfferDetailID)
  if (userId === listing.ownerId) {
    // A refusal repeats the price of the refused offer, because an owner who changes their mind
    // and agrees later gets the price from this row.
    addRow(
      thread,
      userId,
      offerPrice ?? thread.rows[0]?.price ?? 0,
      offerPrice ? BidStatus.countered : refused,
      offerPrice ? offerDesc : '已拒绝',
    )
    return {}
  }
  // Without limits from the owner, the defaults 0 and Infinity leave every offer to be answered by
  // hand.
  const { offerType, refuseRmbPriceFen = 0, instantRmbPriceFen = Infinity } = listing.terms
  if (offerType !== OfferType.open) fail(500, '该商品不接受议价')
  if (!offerPrice || offerPrice <= 0) return fail(500, '请输入您的出价')
  if (offerPrice > (listing.card.rmbPrice ?? Infinity)) fail(500, '出价不能高于一口价')
  // Counts the buyer's rows only, so counter-offers and automatic refusals don't use up attempts.
  if (thread.rows.filter((row) => row.userId === userId).length >= maxOffers) fail(500, '出价次数达到上限')
  addRow(thread, userId, offerPrice, open, offerDesc)
  // Both limits are exclusive. With limits of 50 and 90 yuan, offers of 50 and 90 wait for the
  // owner, 91 is sold at once and 49 is refused. The offer's row is added first, since
  // concludeDeal marks the row in front.
  if (toFen(offerPrice) > instantRmbPriceFen) return concludeDeal(thread, offerPrice)
  if (toFen(offerPrice) < refuseRmbPriceFen) addRow(thread, listing.ownerId, offerPrice, refused, '已拒绝')
  return {}
}

export function agree(userId: number, { auctionOfferID, auctionOfferDetailID }: QuoteAgreeBody): { orderNo?: string } {
  const listing = findListing(auctionOfferID)
  requireOpen(listing)
  const ebayOffer = findEbayOffer(listing, userId, auctionOfferDetailID)
  if (ebayOffer) {
    // The order is created on eBay.
    answerEbay(ebayOffer, userId, ebayOffer.ebayOfferUsdPrice, '已接受')
    return {}
  }
  const thread = findAnsweredThread(listing, userId, auctionOfferDetailID)
  const [latest] = thread.rows
  // A user can accept the other side's offer, or one that they have refused themselves.
  const isOwn = latest?.userId === userId
  // Two cases pass: the other side's row that isn't a refusal, and the user's own refusal.
  // Agreeing to one's own open offer fails, and so does agreeing to a refusal by the other side.
  if (!latest || (latest.status === refused) !== isOwn) return fail(500, '没有可以同意的报价')
  return concludeDeal(thread, latest.price)
}

export const ebayOffersOf = (offerId: number) => ebayOffers.filter((offer) => offer.offerId === offerId)
/** Only the owner of a listing sees its offers on eBay. */
export const ebayOffersFor = (offerId: number, userId: number) => (findListing(offerId).ownerId === userId ? ebayOffersOf(offerId) : [])

/** Makes all offers for a listing older, to test time limits. */
export function ageThreads(offerId: number, hours: number) {
  // Row times are text without a zone in UTC+8, so the offset is added before parsing.
  for (const { rows } of threads.filter((thread) => thread.offerId === offerId))
    for (const row of rows) row.createdAt = timeText(Date.parse(`${row.createdAt.replace(' ', 'T')}+08:00`) - hours * hour)
}

/**
 * Adds an offer by a buyer on eBay, in dollars. New offers go to the front whatever their time, so
 * several must be added from the oldest to the latest.
 */
export function offerOnEbay(offerId: number, price: number, ebayName = 'card_hunter88', hoursAgo = 0) {
  const time = timeText(now() - hoursAgo * hour)
  const made = { offerUserId: ebayBuyer, ebayName, ebayOfferUsdPrice: price, offerCreatedAt: time }
  ebayOffers.unshift({
    offerId,
    auctionOfferDetailID: nextId(),
    ebayName,
    ebayTimeStamp: time,
    ebayOfferUsdPrice: price,
    isNeedAnswer: true,
    entries: [made],
  })
}

/**
 * Returns a list with one item, or an empty one if the buyer hasn't offered anything, to suit
 * flatMap. The item shows the buyer's last offer, with the owner's answer separately.
 */
function describeThread({ offerId, buyerId, rows }: Thread, viewer: number): MyOfferItem[] {
  const listing = describeListing(findListing(offerId), viewer)
  const offered = rows.find(({ userId }) => userId === buyerId)
  const [latest] = rows
  if (!offered || !latest) return []
  const { price: offerPrice, createdAt: offerCreatedAt, status = 0 } = latest
  // If the buyer's row is the latest, there is no answer yet. After an offer of 60 and a
  // counter-offer of 80, the item has the price 60 and the answer 80.
  const answered =
    latest === offered ? undefined : { offerPrice, offerCreatedAt, offerStatus: status === refused ? AnswerStatus.refused : status }
  const { title, imgs, expirationAt, wareHousingId, isDeleted } = listing
  // Removal takes precedence over any status of the sale.
  const orderStatus = isDeleted ? SaleStatus.removed : listing.orderStatus
  return [
    {
      ...{ title, imgs, expirationAt, orderStatus, wareHousingId },
      auctionOfferId: offerId,
      offerUserId: buyerId,
      offerCreatedAt: offered.createdAt,
      offerPrice: offered.price,
      offerStatus: offered.status,
      bidCnt: rows.length,
      ownerResponse: answered,
    },
  ]
}

/**
 * Combines all eBay offers for a listing into one item with the latest price. It needs an answer
 * as long as any of them does.
 */
function describeEbayThread(listing: Listing): MyOfferItem[] {
  const found = ebayOffers.filter(({ offerId }) => offerId === listing.offerId)
  const [latest] = found
  if (!latest) return []
  const { title, imgs, expirationAt, orderStatus, ebayItemId } = describeListing(listing, listing.ownerId)
  return [
    {
      ...{ title, imgs, expirationAt, orderStatus, ebayItemId },
      auctionOfferId: listing.offerId,
      offerUserId: ebayBuyer,
      offerCreatedAt: String(latest.ebayTimeStamp),
      offerUsdPrice: latest.ebayOfferUsdPrice,
      bidCnt: found.length,
      isNeedAnswer: found.some(({ isNeedAnswer }) => isNeedAnswer),
    },
  ]
}

export const offersMade = (userId: number) =>
  threads.filter(({ buyerId }) => buyerId === userId).flatMap((thread) => describeThread(thread, userId))

/**
 * Includes threads on the user's listings and, separately, one item for each listing with offers
 * on eBay.
 */
export function offersReceived(userId: number): MyOfferItem[] {
  const own = allListings().filter(({ ownerId }) => ownerId === userId)
  const ids = new Set(own.map(({ offerId }) => offerId))
  return [
    ...threads.filter(({ offerId }) => ids.has(offerId)).flatMap((thread) => describeThread(thread, userId)),
    ...own.flatMap(describeEbayThread),
  ]
}

/** Counts the user's threads that wait for their answer or payment. */
export function countPendingAnswers(userId: number) {
  const count = (items: MyOfferItem[], isTurn: (item: MyOfferItem) => unknown) => items.filter(isTurn).length
  const isRunning = ({ orderStatus }: MyOfferItem) => !orderStatus
  // Items from eBay carry `isNeedAnswer`, and `??` respects it even if it is false; for others, a
  // missing answer means that it's the owner's turn. As a buyer, the user must react to a
  // counter-offer or pay after a deal. The deal can rest on the buyer's own row or on the owner's,
  // so both are checked.
  return {
    currentToOfferCount: count(offersReceived(userId), (item) => isRunning(item) && (item.isNeedAnswer ?? !item.ownerResponse)),
    currentMyOfferCount: count(offersMade(userId), (item) =>
      isRunning(item)
        ? item.ownerResponse?.offerStatus === BidStatus.countered
        : item.orderStatus === SaleStatus.unpaid && [item, item.ownerResponse].some((said) => said?.offerStatus === AnswerStatus.accepted),
    ),
  }
}

/** Adds a completed sale after a negotiation. */
function seedSale(n: number, sellerId: number, buyerId: number, rmbPrice: number) {
  const [cabinetId, offerId] = [600_100 + n, 800_100 + n]
  const card = createCard(cabinetId, sellerId, 180 + n, { rmbPrice, type: CardType.forOffers, status: CardStatus.listed, offerId })
  cards.set(cabinetId, card)
  openListing(card, {
    offerType: OfferType.open,
    ...(n % 2 === 0 && { onLineToEbayShop: ListedOn.both, ebayRmbPriceFen: Math.round(rmbPrice * 15) }),
  })
  // Takes the usual path to a deal: for a price of 460, the buyer offers 322, the owner counters
  // with 414, and the order is made at 414.
  const thread = threadFor(offerId, buyerId)
  addRow(thread, buyerId, Math.round(rmbPrice * 0.7), open)
  addRow(thread, sellerId, Math.round(rmbPrice * 0.9), BidStatus.countered)
  const order = orders.get(concludeDeal(thread, Math.round(rmbPrice * 0.9)).orderNo)
  if (order) Object.assign(order, { status: OrderStatus.done, settle: undefined })
  // After the sale the card belongs to the buyer as an ordinary card, no longer tied to the
  // listing.
  Object.assign(card, { userId: buyerId, type: CardType.ordinary, status: CardStatus.held, offerId: undefined })
}

const bidders = ['card_hunter88', 'slabs_and_wax', 'gemrate.only', 'penny_sleeve', 'third_coast_breaks']

/** Adds a member's card that is also listed on eBay, with this number of offers there. */
function seedOnEbay(n: number, offers: number) {
  // Spreads the prices between 20 and 919 dollars: number 0 costs 20, number 7 costs 20 + 959 %
  // 900 = 79.
  const [cabinetId, offerId, dollars] = [600_200 + n, 800_200 + n, 20 + ((n * 137) % 900)]
  const kept = { wareCabinetId: 900_200 + n, authenticNumber: String(90_600_200 + n) }
  const card = createCard(cabinetId, memberIds[n % memberIds.length] ?? seller, 200 + n, {
    rmbPrice: Math.round(dollars * 7.3),
    type: CardType.forOffers,
    status: CardStatus.listed,
    offerId,
    ...kept,
  })
  cards.set(cabinetId, card)
  // The last card has no price on eBay.
  openListing(card, {
    offerType: OfferType.open,
    onLineDay: [1, 3, 7, 15, 30][n % 5],
    onLineToEbayShop: ListedOn.both,
    ...(n < 13 && { ebayRmbPriceFen: dollars * 100 }),
  })
  // Offers rise from half the price while their age falls, so the latest ends up in front. With 25
  // offers, the last is at 0.5 + 24 / 60 = 90% and 1.7 hours old.
  for (let i = 0; i < offers; i++)
    offerOnEbay(offerId, Math.round(dollars * (0.5 + i / 60)), bidders[i % bidders.length], (offers - i) * 1.7)
  // offerOnEbay doesn't touch the counter, so it is set here.
  offerCounts.set(offerId, offers)
}

// Sample negotiations: the seller and the collector each have an offer to answer, and the collector a counter-offer.
addSamples(() => {
  const [first = 0, second = 0, third = 0] = memberIds
  seedSale(1, collector, first, 460)
  seedSale(2, seller, second, 1280)
  seedSale(3, seller, third, 88)
  seedSale(4, broker, first, 5600)
  const part = (offerId: number, share: number) => Math.round((findListing(offerId).card.rmbPrice ?? 0) * share)
  addRow(threadFor(ebayListing, seller), seller, part(ebayListing, 0.7), open, '长期收，诚心要')
  addRow(threadFor(800_027, first), first, part(800_027, 0.6), open)
  // The broker's row comes second and is thus the latest, which leaves the collector to answer.
  const wanted = threadFor(800_047, collector)
  addRow(wanted, collector, part(800_047, 0.6), open)
  addRow(wanted, broker, part(800_047, 0.85), BidStatus.countered, '最低了')
  offerOnEbay(ebayListing, 30)
  offerOnEbay(ebayListing, 35, 'slabs_and_wax')
  // The first card gets 25 offers, the others between 0 and 7: number 3 gets 9 % 8 = 1, and number
  // 8 gets none.
  for (let n = 0; n < 14; n++) seedOnEbay(n, n ? (n * 3) % 8 : 25)
})
