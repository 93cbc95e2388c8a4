// @vitest-environment node
import { EventEmitter } from 'node:events'
import { beforeEach, expect, test, vi } from 'vitest'
import type { AuctionDetail, AuctionListItem } from '@/serve/auction'
import { accountOfPhone, broker, collector, seller } from '../accounts'
import { actions, reset, sockets } from '../answer'
import { createTestBackend, tokenOf } from '../testBackend'
import '../areas/auctions'
import '../areas/cabinets'
import '../areas/orders'

// Operations import the request client, which the sandbox doesn't need.
vi.mock('@/serve/request', () => import('../noRequests'))

const ask = createTestBackend()
/**
 * Runs a sandbox action directly, without a request. An unknown name does nothing because of the
 * `?.`, so a typo shows up only in a later expectation.
 */
const act = (name: string, userId: number, data: object) => actions.get(name)?.({ userId, data, now: Date.now() } as never)

/** Subscribes to the price socket like the client, and returns the received messages. */
function watch(phone: string, auctionItemId: number) {
  // The same array keeps filling after `watch` returns, so a test can read messages caused by
  // later bids.
  const heard: Record<string, unknown>[] = []
  // Stands in for a WebSocket: `emit` plays the client's messages, and `send` collects what the
  // backend answers.
  const socket = Object.assign(new EventEmitter(), { send: (text: string) => heard.push(JSON.parse(text)), close() {} })
  // The handler has to add its message listener before it returns, because an emitter drops events
  // that nobody listens to yet.
  sockets.get('/socket/price')?.(socket as never, { userId: 0, url: new URL('ws://localhost/socket/price') })
  socket.emit('message', JSON.stringify({ type: 1, data: { token: tokenOf(phone), auctionItemIds: [auctionItemId] } }))
  return heard
}

/**
 * The page is larger than the 90 sample auctions, so one search returns the running ones together.
 */
const running = { page: 1, pageSize: 200, orderStatus: '1', searchAuctionType: [0, 1] }
const search = async (): Promise<AuctionListItem[]> => (await ask('POST', '/search/searchAuctionItem', running)).data.cardCabinet

/** Returns the first running auction whose details for this user have these values. */
async function find(wanted: Partial<AuctionDetail>, phone?: string): Promise<AuctionDetail> {
  // Details are fetched one by one because fields such as `isNeedPayMargin` depend on who asks.
  for (const { auctionItemId } of await search()) {
    const { data } = await ask('GET', '/api/v2/auction/detail', { auctionId: auctionItemId }, phone)
    if (Object.entries(wanted).every(([field, value]) => data[field] === value)) return data
  }
  // Throwing here names the missing combination, instead of letting the test go on with undefined.
  throw new Error(`no auction with ${JSON.stringify(wanted)}`)
}

// Bids, deposits and favourites change shared state, so each test has to start from a fresh one.
beforeEach(reset)

test('each viewer gets a new bid from their own point of view, and a late bid extends a delay auction', async () => {
  // `lastBidPrice` is the viewer's own last bid and a string, so '0' picks an auction on which
  // this user hasn't bid.
  const { auctionItemId } = await find({ isDelayAuctionType: 1, lastBidPrice: '0', isNeedPayMargin: 0, userId: broker })
  // 60 seconds are within the five minutes in which a bid extends a delay auction.
  act('end', seller, { auctionItemId, seconds: 60 })
  const [mine, others] = [watch('13800000001', auctionItemId), watch('13800000002', auctionItemId)]

  const { resultCode, data } = await ask('POST', '/api/v2/auction/newBid', { auctionItemId, newBidPrice: 100_000 })
  expect(resultCode).toBe(200)
  expect(data).toMatchObject({ isMeWinner: true, lastBidPrice: '100000', bidAddCnt: 1 })
  // The bid moves the end to 300 seconds after itself, about 240 later than the end set above. 200
  // leaves room for rounding and slow runs.
  expect(data.auctionEnd).toBeGreaterThan(data.rawTimeEnd + 200)
  // `toEqual` on the whole array also proves that one bid sends each viewer exactly one message.
  expect(mine).toEqual([expect.objectContaining({ currentPrice: data.currentPrice, isMeWinner: true })])
  expect(others).toEqual([expect.objectContaining({ currentPrice: data.currentPrice, isMeWinner: false, lastBidPrice: '0' })])

  act('bid', seller, { auctionItemId, price: 200_000 })
  // The new limit of 200000 beats 100000, so the price becomes 100000 plus the increment of 250.
  // The viewer's own last bid stays at 100000.
  expect(mine.at(-1)).toMatchObject({ currentPrice: 100_250, isMeWinner: false, lastBidPrice: '100000' })
})

test.each(['somebody else has won', 'their own win is paid'])(
  'a user with little credit can bid after paying a deposit, and gets it back when %s',
  async (reason) => {
    const newcomer = '13800000005'
    const userId = accountOfPhone(newcomer)?.userId ?? 0
    const balance = async () => (await ask('GET', '/api/v2/auction/marginBalance', {}, newcomer)).data.marginBalance
    const { auctionItemId, minMargin = 0 } = await find({ isNeedPayMargin: 1 }, newcomer)
    const before = await balance()
    expect((await ask('POST', '/api/v2/auction/payMargin', { auctionItemId }, newcomer)).resultCode).toBe(200)
    expect(await find({ auctionItemId }, newcomer)).toMatchObject({ isNeedPayMargin: 0 })
    // `minMargin` is in yuan and the balance in fen, hence the factor of 100.
    expect(await balance()).toBe(before - minMargin * 100)
    // The title of the case decides who bids: the newcomer, or the collector, who then wins
    // instead.
    const hasWon = reason.startsWith('their own')
    act('bid', hasWon ? userId : collector, { auctionItemId, price: 100_000 })
    act('end', seller, { auctionItemId })
    // A loser's deposit comes back once the auction has ended. The winner's stays reserved, as
    // `releaseDeposits` waits for the order to be paid.
    expect(await balance()).toBe(hasWon ? before - minMargin * 100 : before)
    if (!hasWon) return
    await ask('POST', '/api/v2/order/list', { pageNumber: 1, pageSize: 1 }, newcomer)
    act('pay order', userId, {})
    expect(await balance()).toBe(before)
  },
)

test("a red packet drawn while bidding reduces that auction's price", async () => {
  const auctionItemId = 500_007
  // This high limit keeps the collector in the lead when the seller bids 300 below: the proxy bid
  // answers with 315, since bids rise by 15 from 200 yuan on.
  act('bid', collector, { auctionItemId, price: 5000 })
  const { amount } = (await ask('POST', '/api/v2/auction/redpack', { auctionItemId })).data
  act('bid', seller, { auctionItemId, price: 300 })
  act('end', seller, { auctionItemId })
  const [{ orderNo, buyerPay }] = (await ask('POST', '/api/v2/order/list', { pageNumber: 1, pageSize: 1 })).data.orders
  const fees = (await ask('POST', '/api/v2/order/feeDetail', { orderNo, diliveryType: 4 })).data
  // The order keeps its full `buyerPay`, and the red packet appears only as a deduction in the
  // fees.
  expect(fees).toMatchObject({ payAmount: buyerPay - amount, coupon: [{ name: '红包抵扣', deductAmount: amount }] })
})

test('an auction marked as a favourite shows as one in the details of its card until it is removed', async () => {
  const { cabinetId } = await find({ isFavorite: false })
  const isFavorite = async () => (await ask('GET', '/api/v2/cabinet/detail', { cabinetId })).data.isFavorite
  await ask('POST', '/api/v2/cabinet/favorite', { itemId: cabinetId })
  expect(await isFavorite()).toBe(true)
  // The id travels in the query here, unlike in the POST above, which sends it in the body.
  await ask('DELETE', `/api/v2/cabinet/favorite?itemId=${cabinetId}`)
  expect(await isFavorite()).toBe(false)
})
