/*
 * Answers the auction, deposit and favourites calls, and sends live prices over a socket. Handlers
 * look up an auction, let the auctions module change it, and describe the result for the asking
 * user, since limits, deposits and estimates are kept per user inside each auction. Where wins or
 * deposits matter, they are settled up to the request's time before they are read. Socket
 * subscriptions share one map, which the auction watcher goes through for each auction it gets.
 * The actions at the end play other users and move auctions along.
 */
import {
  auctionApi,
  type AuctionDetail,
  type AuctionListItem,
  type AuctionPrice,
  type AuctionSearchBody,
  type AuctionSocketMessage,
} from '@/serve/auction'
import { cabinetApi } from '@/serve/cabinet'
import { cardApi } from '@/serve/card'
import { favoriteCabinetApi } from '@/serve/favoriteCabinet'
import { orderApi, OrderStatus, SaleStatus } from '@/serve/order'
import { divideByRate } from '@/utils/money'
import type { WebSocket } from 'ws'
import { accounts, broker, requireUser, userOfToken } from '../accounts'
import { act, answer, cutPage, fail, onSocket, succeed, type ApiRequest } from '../answer'
import {
  announce,
  auctions,
  bidAt,
  fillAuctions,
  findByCard,
  holdDeposit,
  isOutside,
  isRunning,
  releaseDeposits,
  watchAuctions,
  winnerOf,
} from '../auctions'
import { nextBids } from '../auctions/bidding'
import { findAuctions, sortAuctions } from '../auctions/search'
import type { Auction } from '../auctions/seed'
import { countPendingAnswers } from '../bargains'
import { findCards } from '../cabinets'
import { hasWords, sportIdsOf } from '../cards'
import { favourites, isFavourite } from '../favourites'
import { findListings } from '../listings'
import { balanceOf, usdRate } from '../money'
import { countWins, isWinPaid, orderOfWin, settleWins } from '../orders/wins'
import { describePerson, fansOf, profileOf, type Person } from '../people'
import { backPicture, cardPicture } from '../pictures'
import { rememberWords } from '../searchWords'
import { warehouseOf, warehouses } from '../warehouses'

// Auctions: lists, details with live prices, bids, deposits and favourites.

function findAuction(id: unknown): Auction {
  // Ids may come as strings while the map has numeric keys. Text that isn't a number becomes NaN,
  // finds nothing and fails.
  return auctions.get(Number(id)) ?? fail(500, '竞价不存在')
}

/**
 * Front and back go into one string, separated by a comma, which is the form of `imgs`.
 */
const bothSides = (picture: number) => `${cardPicture(picture)},${backPicture(picture)}`

/** Outside houses give prices in dollars, except type 15, which sends 0. */
const usdPriceOf = (auction: Auction) =>
  isOutside(auction) ? (auction.type === 15 ? 0 : divideByRate(auction.standing.price, usdRate)) : undefined

/**
 * The first source that has an answer wins: a status set on the auction itself, such as removed,
 * then the status of the winner's order. Without either, an ended auction with a winner is unpaid.
 * An auction that ended without a winner still counts as open. A status of 0 on the auction falls
 * through to the order because of `||`.
 */
const statusOf = (auction: Auction, ms: number) =>
  auction.orderStatus ||
  (orderOfWin(auction)?.status ?? (!isRunning(auction, ms) && winnerOf(auction) ? SaleStatus.unpaid : SaleStatus.open))

/**
 * The same auction gives different rows for different users: lastBidPrice, isMeWinner and
 * isFavorite depend on `userId`. A user without a limit gets the text '0' as lastBidPrice. Note
 * that the `userId` in the result is the auction's owner, not the asking user.
 */
function describeAuction(auction: Auction, userId: number, ms: number): AuctionListItem {
  const { auctionItemId, cabinetId, card, standing, bids, limits, type, isSelfSupport, ownerId, extensions } = auction
  return {
    auctionItemId,
    cabinetId,
    title: card.title,
    imgs: bothSides(auction.picture),
    price: standing.price,
    usdPrice: usdPriceOf(auction),
    usdRate: isOutside(auction) ? usdRate : undefined,
    lastBidPrice: String(limits.get(userId) ?? 0),
    isMeWinner: winnerOf(auction) === userId,
    currBidIndex: bids.length,
    auctionStart: auction.start,
    auctionEnd: auction.end,
    rawTimeEnd: type === 1 ? auction.plannedEnd : undefined,
    bidAddCnt: extensions || undefined,
    isDelayAuctionType: type,
    isSelfSupport,
    isFavorite: isFavourite(userId, cabinetId),
    orderStatus: statusOf(auction, ms),
    userId: ownerId,
    itemOwnerNickName: describePerson(ownerId)?.nickName,
    ebayItemUrl: isOutside(auction) ? `https://auctions.example/items/${auctionItemId}` : undefined,
  }
}

/** The price as this user sees it. */
function describePrice(auction: Auction, userId: number): AuctionPrice {
  // currentPrice stays 0 until somebody leads, even though the standing already has a price.
  const { standing, bids, limits } = auction
  return {
    currentPrice: standing.leader ? standing.price : 0,
    usdPrice: usdPriceOf(auction),
    bidIndex: bids.length,
    auctionEnd: auction.end,
    rawTimeEnd: auction.plannedEnd,
    bidAddCnt: auction.extensions,
    isMeWinner: winnerOf(auction) === userId,
    lastBidPrice: String(limits.get(userId) ?? 0),
    nextMinPrice: nextBids(standing, userId),
  }
}

/** 0: may bid. 1: must pay a deposit first. 2: has too little credit. */
function bidRequirementOf({ minMargin, minCredit, needsCredit, held }: Auction, userId: number) {
  // Credit must be above minCredit, not equal to it. With a minCredit of 50, a user with 51 may
  // bid, while one with exactly 50 gets 1 or 2. An unknown person counts as having 0. A held
  // deposit lets the user bid even where credit is needed.
  const credit = describePerson(userId)?.credit ?? 0
  if (!minMargin || held.has(userId) || credit > minCredit) return 0
  return needsCredit ? 2 : 1
}

/**
 * Decided by the id alone, so the answer is the same on each call. Auction 12 of type 1 has an
 * activity, since 12 is divisible by 3; auction 13 has none, and neither has auction 12 with type
 * 15. A missing type counts as 0.
 */
const activitiesOf = ({ auctionItemId, type }: Auction) => (auctionItemId % 3 === 0 && (type ?? 0) < 10 ? [{ limitBig: 8800 }] : [])

// Searches and lists

for (const search of [auctionApi.searchAuctionItem, auctionApi.searchAuctionItemV2, cabinetApi.searchAgentAuctionItem]) {
  answer(search, ({ data, userId, now: ms }: ApiRequest<Partial<AuctionSearchBody>>) => {
    // Other pages use the same call to fill their lists, so only words from the search page are
    // remembered.
    if (data.fromPage === 'search') rememberWords({ userId }, data)
    const found = findAuctions(auctions.values(), data, userId, ms)
    const rows = cutPage(sortAuctions(found, data), data)
    // An empty page is sent as null, not as an empty list. The total counts all matches before the
    // page is cut, so it can be above 0 even then.
    return { cardCabinet: rows.length ? rows.map((auction) => describeAuction(auction, userId, ms)) : null, total: found.length }
  })
}

answer(auctionApi.favoriteAuction, (request) => {
  const { userId } = requireUser(request)
  // Narrowed to favourites before the search, so that filters, sorting and pages work on the
  // user's own set.
  const mine = [...auctions.values()].filter(({ cabinetId }) => isFavourite(userId, cabinetId))
  const rows = cutPage(sortAuctions(findAuctions(mine, request.data, userId, request.now), request.data), request.data)
  return { cardCabinet: rows.map((auction) => describeAuction(auction, userId, request.now)) }
})

/** The broker counts as the consignor of all auctions that aren't run by merchants. */
const isConsignedBy = (userId: number) => (auction: Auction) => auction.ownerId === userId || (userId === broker && !auction.isSelfSupport)

answer(auctionApi.getAuctionList, (request) => {
  const { userId } = requireUser(request)
  const { data, now: ms } = request
  // '1' selects the running auctions and any other value the ended ones.
  const running = data.isAuctionEnd === '1'
  const isConsigned = isConsignedBy(userId)
  // List type '2' shows what the user consigned. Other types show auctions where the user has a
  // limit, which means a bid was placed.
  const isMine = (auction: Auction) => (data.listType === '2' ? isConsigned(auction) : auction.limits.has(userId))
  const all = [...auctions.values()].filter((auction) => isMine(auction) && isRunning(auction, ms) === running)
  // A delay type that is missing, 0 or not a number means no filter. checkOwnerSelf has three
  // states: missing means no filter, '1' becomes 1, and other text becomes 2.
  const search = {
    keyword: data.keyword,
    isDelayAuctionType: Number(data.isDelayAuctionType) || undefined,
    checkOwnerSelf: data.checkOwnerSelf ? (data.checkOwnerSelf === '1' ? 1 : 2) : undefined,
  } as const
  // Running auctions start with the one that ends soonest, ended ones with the one that ended
  // last.
  const found = sortAuctions(findAuctions(all, search, userId, ms), { sortType: 'auction_end', ascSort: running ? 'asc' : 'desc' })
  // Has to run before countWins, so that auctions which ended by now are included in the count.
  settleWins(ms)
  const totalUnPay = countWins(userId, OrderStatus.unpaid)
  // The answer is a plain list, so the unpaid count is repeated on each row. An empty page carries
  // no count.
  return cutPage(found, data).map((auction) => ({ ...describeAuction(auction, userId, ms), totalUnPay }))
})

answer(auctionApi.getAuctionTotalCountList, (request) => {
  const { userId } = requireUser(request)
  const all = [...auctions.values()]
  const consigned = all.filter(isConsignedBy(userId))
  // The ended ones are found by subtraction below, so the two counts add up to all consigned
  // auctions.
  const online = consigned.filter((auction) => isRunning(auction, request.now)).length
  settleWins(request.now)
  return {
    onlineAuctionTotalCount: online,
    endAuctionTotalCount: consigned.length - online,
    unPayTotalCount: countWins(userId, OrderStatus.unpaid),
    unShipCount: countWins(userId, OrderStatus.paid),
    unReceiptCount: countWins(userId, OrderStatus.shipped),
    ...countPendingAnswers(userId),
    currentJoinAuction: all.filter((auction) => auction.limits.has(userId) && isRunning(auction, request.now)).length,
  }
})

/** For the search filter by warehouse. */
answer(orderApi.getAllWarehouseList, () => warehouses)

/** Returns people with their numbers of followers, and brokers also with their numbers of auctions. */
function findPeople(ms: number, isWanted: (person: Person) => unknown) {
  // Merchants' auctions and those of outside houses aren't credited to the broker.
  const brokered = [...auctions.values()].filter((auction) => !auction.isSelfSupport && !isOutside(auction))
  // All running auctions belong to one broker; the others have only ended ones.
  const counts = (userId: number) =>
    userId === broker
      ? { auctionNum: brokered.length, onlineAuctionNum: brokered.filter((auction) => isRunning(auction, ms)).length }
      : { auctionNum: (userId * 37) % 400, onlineAuctionNum: 0 }
  // Accounts without a description are dropped, because flatMap leaves out the empty list. For
  // other brokers the number is derived from the id and so stays the same: user 12 gets 444 % 400
  // = 44.
  const found = [...accounts.keys()].flatMap((id) => describePerson(id) ?? []).filter(isWanted)
  return found.map((person) => ({
    ...person,
    ipRegion: profileOf(person.userId)?.ipRegion,
    follows: fansOf(person.userId).length,
    ...(person.agentLevel && counts(person.userId)),
  }))
}

answer(auctionApi.getAgentUserList, ({ data, now: ms }) => ({
  data: cutPage(
    findPeople(ms, ({ agentLevel }) => agentLevel),
    data,
  ),
}))
answer(cardApi.searchUser, ({ data, userId, now: ms }) => {
  const { keyword = '', agentLevel } = data
  rememberWords({ userId }, data)
  const found = findPeople(ms, (person) => hasWords(person.nickName ?? '', keyword) && (!agentLevel || person.agentLevel))
  return { usersNickNameList: cutPage(found, data) }
})

// One auction

answer(auctionApi.getAuctionDetail, ({ data, userId, now: ms }): AuctionDetail => {
  // Comes before the description, since statusOf reads the order that belongs to a win.
  settleWins(ms)
  const auction = findAuction(data.auctionId)
  const { isSelfSupport } = auction
  const agent = isSelfSupport ? undefined : describePerson(broker)
  // Each user sees only their own estimate. The comparison with undefined further down keeps an
  // estimate of 0.
  const estimate = auction.estimates.get(userId)
  return {
    ...describeAuction(auction, userId, ms),
    isNeedPayMargin: bidRequirementOf(auction, userId),
    minMargin: auction.minMargin,
    minCredit: auction.minCredit,
    redpackAmount: auction.redPackets.get(userId),
    auctionActivity: activitiesOf(auction),
    agentId: agent?.userId,
    agentUserInfo: agent,
    warehouse: isSelfSupport ? undefined : warehouseOf(auction),
    shipRuleGroupId: isSelfSupport ? 1 : undefined,
    commentInfo: estimate === undefined ? undefined : { price: estimate },
  }
})

answer(auctionApi.getAuctionPrice, ({ data, userId }) => describePrice(findAuction(data.auctionItemId), userId))

answer(auctionApi.getAuctionRecord, ({ data }) => {
  const { bids } = findAuction(data.auctionItemId)
  // Newest bids come first, so page one holds the latest. toReversed makes a copy, which matters
  // because the auction's own list must stay in order of time.
  const recordList = cutPage(bids.toReversed(), data).map(({ id, userId, time, price, isProxyBid }) => {
    const { nickName = '卡友', credit } = describePerson(userId) ?? {}
    return { id, nickName, credit, bidTime: time, bidPrice: price, isProxyBid }
  })
  // Counts different bidders over all bids, not just this page: bids by users 1, 2 and 1 give 2.
  return { recordList, totalBidUserCnt: new Set(bids.map(({ userId }) => userId)).size }
})

// All checks come before bidAt, so a refused request changes nothing. Their order decides which
// message a user sees when several apply: an ended auction is reported before a missing deposit.
answer(auctionApi.auctionNewBid, (request) => {
  const { userId, identityVerified } = requireUser(request)
  const { auctionItemId, newBidPrice } = request.data
  const auction = findAuction(auctionItemId)
  const price = Number(newBidPrice)
  if (!isRunning(auction, request.now)) fail(500, '竞价已结束')
  if (isOutside(auction)) fail(500, '请前往拍卖行出价')
  if (auction.ownerId === userId) fail(500, '不能竞拍自己的卡片')
  if (!identityVerified) fail(500, '需实名认证后才能参与竞价')
  // Both 1 and 2 are refused here, so too little credit gives the same message as a missing
  // deposit.
  if (bidRequirementOf(auction, userId)) fail(500, '请先缴纳保证金')
  if (!bidAt(auction, userId, price, request.now)) fail(500, `出价不得低于${nextBids(auction.standing, userId, 1)[0]}元`)
  // An accepted bid needn't lead, as another bidder's limit may be just as high or higher. The
  // winner is therefore read again after the bid.
  const message = winnerOf(auction) === userId ? '您当前出价最高' : '其他买家的最高出价不低于您的出价，您可以继续加价'
  return { ...describePrice(auction, userId), message }
})

answer(auctionApi.setAuctionComment, (request) => {
  findAuction(request.data.auctionItemId).estimates.set(requireUser(request).userId, request.data.commentInfo.price)
})

answer(auctionApi.getAuctionRedpack, (request) => {
  const { userId } = requireUser(request)
  const auction = findAuction(request.data.auctionItemId)
  if (!activitiesOf(auction).length || !auction.limits.has(userId)) return null
  // The amount is drawn once and then kept; `??` also keeps a stored 0, so asking again can't give
  // another try. Auction 12 and user 3 add up to 15, which is divisible by 5, so that user gets 0.
  // Others get a multiple of 100 up to 8800, the limitBig of the activity.
  const amount = auction.redPackets.get(userId) ?? ((auction.auctionItemId + userId) % 5 ? Math.ceil(Math.random() * 88) * 100 : 0)
  auction.redPackets.set(userId, amount)
  return { amount }
})

answer(auctionApi.searchAuctionItemLike, ({ data, userId, now: ms }) => {
  const { auctionItemId, card } = findAuction(data.auctionItemId)
  const others = [...auctions.values()].filter((other) => other.auctionItemId !== auctionItemId && isRunning(other, ms))
  const alike = others.filter((other) => other.card.sportId === card.sportId)
  // Cards of the same player move to the front. The sort is stable, so within both halves the
  // auctions keep their order.
  const first = alike.toSorted((a, b) => Number(b.card.player === card.player) - Number(a.card.player === card.player)).slice(0, 10)
  return {
    item: first.map((auction) => {
      const row = describeAuction(auction, userId, ms)
      return { ...row, finalPrice: row.price, isLike: row.isFavorite }
    }),
  }
})

answer(auctionApi.detailByCabinetId, ({ data }) => {
  const { auctionItemId } = findByCard(Number(data.cabinetId)) ?? fail(500, '竞价不存在')
  return { auctionItemId }
})

// Deposits

answer(auctionApi.getMarginBalance, (request) => {
  const { userId } = requireUser(request)
  // Run before the balances are read, so that they include deposits that are released now.
  releaseDeposits(request.now, isWinPaid)
  return { marginBalance: balanceOf(userId, 'auction'), marginOffer: balanceOf(userId, 'offer') }
})

answer(auctionApi.payMargin, (request) => {
  const { userId } = requireUser(request)
  const auction = findAuction(request.data.auctionItemId)
  if (!isRunning(auction, request.now)) fail(500, '竞价已结束')
  // Only 1 calls for a payment. A user who may already bid, or who lacks credit, gets an empty
  // success and nothing is held. This also makes a second payment for the same auction harmless,
  // since a held deposit gives 0.
  if (bidRequirementOf(auction, userId) !== 1) return
  releaseDeposits(request.now, isWinPaid)
  holdDeposit(auction, userId)
})

// Favourites

function setFavourite(request: ApiRequest<unknown>, cabinetId: number, on: boolean) {
  // User and card are joined into one key. Callers convert the card's id with Number first, so
  // '12' and 12 lead to the same favourite.
  const key = `${requireUser(request).userId} ${cabinetId}`
  if (on) favourites.add(key)
  else favourites.delete(key)
  return succeed(on ? '收藏成功' : '取消收藏成功')
}
answer(favoriteCabinetApi.addToCardCollectList, (request) => setFavourite(request, Number(request.data.itemId), true))
answer(favoriteCabinetApi.delCardCollectList, (request) => setFavourite(request, Number(request.params.itemId), false))
answer(favoriteCabinetApi.getCardCollectListSearch, (request) => {
  const { userId } = requireUser(request)
  // userID is taken out, because favourites are picked by isMine and not by who owns the card.
  const { type, userID: _, ...search } = request.data
  const isMine = ({ cabinetId = 0 }: { cabinetId?: number }) => isFavourite(userId, cabinetId)
  // Type 7 is searched among the listings below. Here such cards are filtered out, so they don't
  // show up in both lists.
  if (type !== 7)
    return {
      cardCabinet: cutPage(
        findCards(search, userId).filter((card) => card.type !== 7 && isMine(card)),
        search,
      ),
    }
  const { keyword, cardType, sortType, ascSort, ...choices } = search
  // Listings are sorted by price or by expiry, so other sort types fall back to expiry, and a
  // direction other than 'asc' becomes 'desc'.
  const sort = { sortType: sortType === 'rmb_price' ? sortType : 'expiration_at', ascSort: ascSort === 'asc' ? ascSort : 'desc' } as const
  const found = findListings(
    { ...choices, ...sort, orderStatus: '0,1,2,3,4', keyword: keyword ? [keyword] : [], sportId: sportIdsOf(cardType).join(',') },
    userId,
  )
  // Filtered before the page is cut; otherwise pages would come out short.
  return { cardCabinet: cutPage(found.filter(isMine), search) }
})

// Feedback for recommendations

answer(cabinetApi.getFeedback, () => null)
answer(cabinetApi.getMoreFeedback, () => null)

// Live prices

const subscriptions = new Map<WebSocket, { userId: number; ids: number[] }>()

// The message is built anew for each subscriber, because the leader flag, the limit and the next
// bids differ by user.
watchAuctions((auction) => {
  for (const [socket, { userId, ids }] of subscriptions) {
    if (ids.includes(auction.auctionItemId)) socket.send(JSON.stringify(describePrice(auction, userId)))
  }
})

onSocket('/socket/price', (socket) => {
  // Text that can't be parsed closes the socket. Type 1 subscribes, and a later one replaces the
  // socket's former list instead of adding to it. Other types are answered with type 10. The ids
  // are converted to numbers, since `includes` would not match strings.
  socket.on('message', (text) => {
    let message: AuctionSocketMessage
    try {
      message = JSON.parse(String(text))
    } catch {
      return socket.close()
    }
    if (message.type === 1)
      subscriptions.set(socket, { userId: userOfToken(message.data.token), ids: message.data.auctionItemIds.map(Number) })
    else socket.send('{"type":10}')
  })
  // Without this, closed sockets would stay in the map and still be sent prices.
  socket.on('close', () => subscriptions.delete(socket))
})

// Actions of other users

act<{ auctionItemId: number; price: number }>('bid', ({ userId, data, now: ms }) => {
  // Identity, deposit and ownership are checked only in auctionNewBid; here a running auction and
  // a high enough price will do.
  const auction = findAuction(data.auctionItemId)
  if (!isRunning(auction, ms)) fail(500, '竞价已结束')
  if (!bidAt(auction, userId, data.price, ms)) fail(500, '出价过低')
  return describePrice(auction, userId)
})

/** Ends the auction now, or in `seconds`. `remove` takes it down. */
act<{ auctionItemId: number; seconds?: number; remove?: boolean }>('end', ({ data, now: ms }) => {
  const auction = findAuction(data.auctionItemId)
  // `ms` is in milliseconds but ends are in whole seconds: at 90500 with 30 seconds, the end
  // becomes 90 + 30 = 120.
  auction.end = Math.floor(ms / 1000) + (data.seconds ?? 0)
  // The planned end moves along only while there were no extensions; after that it keeps the time
  // from before them.
  if (!auction.extensions) auction.plannedEnd = auction.end
  if (data.remove) auction.orderStatus = SaleStatus.removed
  announce(auction)
})

act<{ count?: number }>('fill', ({ data }) => {
  fillAuctions(data.count ?? 2000)
  // Returns the size of the whole map, not how many were added.
  return auctions.size
})
