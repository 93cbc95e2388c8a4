import { SaleStatus } from '@/serve/order'
import { CardStatus } from '@/serve/records/cabinet'
import { toFen } from '@/utils/money'
import { now, state } from '../answer'
import { createCard } from '../cabinets'
import { changeBalance } from '../money'
import { bid, createAuction, type Auction } from './seed'

// The running and ended auctions, with bids and deposits.

const toSeconds = (ms: number) => Math.floor(ms / 1000)

/** Types of the sample auctions after the first sixty, all at outside houses. */
const houses = [10, 10, 15, 16]

export const auctions = state(() => {
  const time = toSeconds(now())
  return new Map(
    Array.from({ length: 90 }, (_, i) => createAuction(i, time, i < 60 ? undefined : houses[i % houses.length])).map((auction) => [
      auction.auctionItemId,
      auction,
    ]),
  )
})

/** Adds auctions until `count` are running on the platform itself. */
export function fillAuctions(count: number) {
  const isCounted = (auction: Auction) => isRunning(auction, now()) && !isOutside(auction)
  let running = [...auctions.values()].filter(isCounted).length
  while (running < count) {
    const auction = createAuction(auctions.size, toSeconds(now()))
    auctions.set(auction.auctionItemId, auction)
    running += Number(isCounted(auction))
  }
}

export const isOutside = ({ type = 0 }: Auction) => type >= 10
export const isRunning = ({ end, orderStatus }: Auction, ms: number) => ms < end * 1000 && orderStatus !== SaleStatus.removed
export const winnerOf = ({ standing }: Auction) => standing.leader?.userId

/** A bid within this many seconds of the end extends a delay auction to this long after the bid. */
const extensionSeconds = 5 * 60

const watchers = new Set<(auction: Auction) => void>()

/** Calls `tell` after every change of a price or an end. */
export function watchAuctions(tell: (auction: Auction) => void) {
  watchers.add(tell)
}

export function announce(auction: Auction) {
  for (const tell of watchers) tell(auction)
}

/** Places a bid. Returns false if it is too low. */
export function bidAt(auction: Auction, userId: number, limit: number, ms: number): boolean {
  const time = toSeconds(ms)
  if (!bid(auction, userId, limit, time)) return false
  if (auction.type === 1 && auction.end - time < extensionSeconds) {
    auction.end = time + extensionSeconds
    auction.extensions += 1
  }
  announce(auction)
  return true
}

/** Reserves `held` fen of a user's deposit for the auction, or releases them if negative. */
function moveDeposit({ auctionItemId, card }: Auction, userId: number, held: number) {
  const desc = `${held > 0 ? '竞价保证金' : '释放竞价保证金'}(${auctionItemId})`
  changeBalance(userId, 'auction', -held, { type: held > 0 ? 12 : 13, desc, title: card.title, AddAuctionMarginInUse: held })
}

export function holdDeposit(auction: Auction, userId: number) {
  const amount = toFen(auction.minMargin)
  moveDeposit(auction, userId, amount)
  auction.held.set(userId, amount)
}

/** Returns the deposits of ended auctions: to the winner only after the order is paid. */
export function releaseDeposits(ms: number, isPaid: (auction: Auction) => boolean) {
  for (const auction of auctions.values()) {
    if (!auction.held.size || isRunning(auction, ms)) continue
    for (const [userId, amount] of auction.held) {
      if (userId === winnerOf(auction) && auction.orderStatus !== SaleStatus.removed && !isPaid(auction)) continue
      auction.held.delete(userId)
      moveDeposit(auction, userId, -amount)
    }
  }
}

export const findByCard = (cabinetId: number) => [...auctions.values()].find((auction) => auction.cabinetId === cabinetId)

/** Returns the card of an auction. Auctioned cards aren't in any cabinet. */
export function findAuctionedCard(cabinetId: number) {
  const auction = findByCard(cabinetId)
  if (!auction) return undefined
  const { ownerId, picture, standing } = auction
  return createCard(cabinetId, ownerId, picture, {
    status: CardStatus.trading,
    rmbPrice: standing.price,
    authenticNumber: String(90_000_000 + cabinetId),
  })
}
