/*
 * Filters the sandbox's auctions by the fields of a search request and sorts a list of them. Every
 * search field is optional, and one that is left out lets all auctions pass. The two exported
 * functions share no state: findAuctions keeps the order of its input, and sortAuctions then
 * orders such a list. Both return new arrays and leave the auctions themselves unchanged.
 */
import type { AuctionSearchBody } from '@/serve/auction'
import { AuctionPhase } from '@/serve/records/auction'
import { broker } from '../accounts'
import { timeText } from '../answer'
import { matchesChoice, hasWords, sportIdsOf } from '../cards'
import { isOutside, isRunning, winnerOf } from '.'
import type { Auction } from './seed'
import { warehouseOf } from '../warehouses'

// Search and sorting of auctions.

type Search = Partial<AuctionSearchBody>

/** Maps all types of ordinary auctions to 0. */
const groupOf = ({ type = 0 }: Auction) => (type === 1 || type >= 10 ? type : 0)

/**
 * Takes seconds, while timeText takes milliseconds. The first ten characters of the text are the
 * date.
 */
const dayOf = (seconds: number) => timeText(seconds * 1000).slice(0, 10)

/**
 * `userId` is the viewer, and `ms` is the current time in milliseconds, used when the search has
 * no timestamp in seconds.
 */
export function findAuctions(all: Iterable<Auction>, search: Search, userId: number, ms: number): Auction[] {
  // Auctions that were running when the first page was loaded stay in the list.
  const snapshot = search.timestamp ? search.timestamp * 1000 : ms
  const words = typeof search.keyword === 'string' ? [search.keyword] : (search.keyword ?? [])
  const hidden = search.blackAgentIds?.split(',') ?? []
  // Sports given by id and those derived from the card type are alternatives: an auction passes if
  // its sport is in either list.
  const sportIds = [...(search.sportIds?.split(',').map(Number) ?? []), ...sportIdsOf(search.cardType)]
  // All conditions must hold. Zero counts as unset for the price limits and for
  // `isDelayAuctionType`, so ordinary auctions, which are group 0, can only be requested through
  // `searchAuctionType`. Search type 1 keeps running auctions that end on the day of the snapshot;
  // type 2 keeps the viewer's own, and for the broker also those it runs for others.
  const isWanted = (auction: Auction) => {
    const { card, standing, isSelfSupport } = auction
    const running = isRunning(auction, snapshot)
    const agentId = isSelfSupport ? undefined : broker
    return (
      (search.orderStatus !== AuctionPhase.running || running) &&
      (search.orderStatus !== AuctionPhase.ended || !running) &&
      (search.orderStatus !== AuctionPhase.sold || (!running && winnerOf(auction) !== undefined)) &&
      (search.searchType !== 1 || (running && dayOf(auction.end) === dayOf(snapshot / 1000))) &&
      (search.searchType !== 2 || auction.ownerId === userId || userId === agentId) &&
      (!search.checkOwnerSelf || (auction.ownerId === userId) === (search.checkOwnerSelf === 1)) &&
      (!words.length || words.some((text) => hasWords(card.title, text.trim()))) &&
      // A search for one broker ignores hidden brokers.
      (search.agentId ? search.agentId === agentId : !hidden.includes(String(agentId))) &&
      (!search.priceMin || standing.price >= search.priceMin) &&
      (!search.priceMax || standing.price <= search.priceMax) &&
      matchesChoice(search.sign, card.signed) &&
      matchesChoice(search.rc, card.rookie) &&
      matchesChoice(search.isGrade, card.grade !== '') &&
      (!sportIds.length || sportIds.includes(card.sportId)) &&
      (search.onlyShowShop === undefined || (!isOutside(auction) && isSelfSupport === (search.onlyShowShop === 1))) &&
      (!search.wareconfigIds || search.wareconfigIds.includes(warehouseOf(auction)?.warehouseId ?? 0)) &&
      (!search.isSearchEbay || isOutside(auction)) &&
      (!search.isDelayAuctionType || groupOf(auction) === search.isDelayAuctionType) &&
      (!search.searchAuctionType || search.searchAuctionType.includes(groupOf(auction)))
    )
  }
  return [...all].filter(isWanted)
}

const measures = {
  final_price: ({ standing }: Auction) => standing.price,
  auction_end: ({ end }: Auction) => end,
  auction_start: ({ start }: Auction) => start,
  bid_cnt: ({ bids }: Auction) => bids.length,
}

export function sortAuctions(
  list: Auction[],
  { sortType = 'auction_end', ascSort = 'asc' }: Pick<Search, 'sortType' | 'ascSort'>,
): Auction[] {
  const measure = measures[sortType]
  const direction = ascSort === 'desc' ? -1 : 1
  // Equal values fall back to ascending ids, even in a descending sort, so the order doesn't
  // depend on the input.
  return list.toSorted((a, b) => direction * (measure(a) - measure(b)) || a.auctionItemId - b.auctionItemId)
}
