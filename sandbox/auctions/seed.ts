import { createSeries } from '../../art/cards/index'
import { broker, collector, memberIds, seller } from '../accounts'
import { placeBid, type Standing } from './bidding'
import { cardOf, type SeedCard } from '../cards'

export interface Bid {
  id: number
  userId: number
  /** Yuan. */
  price: number
  /** Unix seconds, like all times here. */
  time: number
  isProxyBid: boolean
}

export interface Auction {
  auctionItemId: number
  cabinetId: number
  /** Number of the card's picture. */
  picture: number
  card: SeedCard
  /** 1: delay auction. 10: eBay. 15: ALT. 16: Goldin. Others: ordinary auction. */
  type?: number
  /** True if `ownerId` is a merchant who runs the auction; else the broker runs it for `ownerId`. */
  isSelfSupport: boolean
  ownerId: number
  start: number
  plannedEnd: number
  end: number
  extensions: number
  standing: Standing
  bids: Bid[]
  /** Maximum bid of each user, in yuan. */
  limits: Map<number, number>
  /** Deposit in yuan; 0 without one. */
  minMargin: number
  minCredit: number
  /** Users with too little credit can't pay a deposit instead. */
  needsCredit: boolean
  /** Deposits held for this auction by user, in fen. */
  held: Map<number, number>
  /** Overrides the `SaleStatus` derived from the auction's order; 0 for none. */
  orderStatus: number
  redPackets: Map<number, number>
  estimates: Map<number, string>
}

type Random = ReturnType<typeof createSeries>

const pick = <T>(list: readonly T[], random: Random) => list[Math.floor(random() * list.length)] as T

/** Types of the sample auctions, in turn. */
const kinds = [undefined, 1, 0, undefined, 1, 10, undefined, 0, 1, undefined, 0, 15, 1, undefined, 0, undefined, 1, undefined, 0, 16]

function addBids(auction: Auction, i: number, value: number, until: number, random: Random) {
  const count = Math.floor(random() ** 1.5 * 12)
  const bids = Array.from({ length: count }, (_, n) => ({ userId: pick(memberIds, random), limit: value * ((n + random()) / count) }))
  if (i % 12 === 3) bids.push({ userId: collector, limit: value * 1.4 })
  if (i % 12 === 7 || i % 12 === 11)
    bids.push({ userId: collector, limit: value * 0.9 }, { userId: pick(memberIds, random), limit: value * 1.5 })
  for (const [n, { userId, limit }] of bids.entries()) {
    bid(auction, userId, Math.round(limit), Math.floor(auction.start + ((until - auction.start) * (n + 1)) / (bids.length + 1)))
  }
}

/** Places a bid. Returns false if it is too low. */
export function bid(auction: Auction, userId: number, limit: number, time: number): boolean {
  const placed = placeBid(auction.standing, userId, limit)
  if (!placed) return false
  auction.standing = placed.standing
  auction.limits.set(userId, limit)
  for (const step of placed.steps) auction.bids.push({ id: auction.auctionItemId * 1000 + auction.bids.length, time, ...step })
  return true
}

const minute = 60
const hour = 3600

/** The first eight auctions end soon, some have ended already, the others end within three days. */
function chooseEnd(i: number, now: number, random: Random) {
  if (i % 12 === 11 || i % 36 === 22) return now - Math.floor((0.5 + random() * 40) * hour)
  const soon = [3, 5, 8, 12, 20, 35, 50, 75][i]
  return now + (soon ? soon * minute : Math.floor((1.5 + random() * 70) * hour))
}

/** Creates sample auction number `i`. `house`: the `type` of an external auction house, such as 10 for eBay. */
export function createAuction(i: number, now: number, house?: number): Auction {
  // The same number always gives the same auction, because walks refer to auctions by id. Changing the 8 changes all auctions.
  const random = createSeries(i, 8)
  const picture = i % 120
  const end = chooseEnd(i, now, random)
  const type = house ?? kinds[i % kinds.length]
  const isSelfSupport = i % 6 === 2 && !(type && type >= 10)
  const value = Math.round(30 * 10 ** (random() * 2.6))
  const margin = i % 4 === 1 ? (value > 1000 ? 100 : 50) : 0
  const auction: Auction = {
    auctionItemId: 500_001 + i,
    cabinetId: 700_001 + i,
    picture,
    card: cardOf(picture),
    type,
    isSelfSupport,
    ownerId: house ? broker : isSelfSupport || i % 5 === 0 ? seller : i % 9 === 4 ? collector : broker,
    start: Math.min(end, now) - Math.floor((1 + random() * 48) * hour),
    plannedEnd: end,
    end,
    extensions: 0,
    standing: { price: random() < 0.7 ? 1 : Math.max(1, Math.round(value / 10)) },
    bids: [],
    limits: new Map(),
    minMargin: margin,
    minCredit: i % 8 === 1 ? 98 : 92,
    needsCredit: i === 17,
    held: new Map(),
    orderStatus: 0,
    redPackets: new Map(),
    estimates: new Map(),
  }
  addBids(auction, house ? 0 : i, value, Math.min(end, now), random)
  return auction
}
