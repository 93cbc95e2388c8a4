import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { auctionApi, type BidResult } from '@/serve/auction'
import { answer, fail, hold, noReply, type Answer } from '@/test-answers'
import { useBidding } from './useBidding'
import { usePriceChannel } from './usePriceChannel'

vi.mock('@/platform/pages', async (load) => ({ ...(await load<object>()), usePage: () => ({ onTop: { value: true } }) }))

const price = { currentPrice: 410, lastBidPrice: '500' }

function enter() {
  const placed = vi.fn()
  const refused = vi.fn()
  const scope = effectScope()
  const opened = scope.run(() => {
    const channel = usePriceChannel(7, () => undefined)
    return { channel, bidding: useBidding({ auctionItemId: 7, channel, isOver: () => false, placed, refused }) }
  })
  if (!opened) throw new Error('no bidding')
  return { ...opened, placed, refused, leave: () => scope.stop() }
}

test.each<[what: string, reply: Answer<BidResult>, message: string, placed: unknown[][]]>([
  ['says what the backend says', { ...price, message: '您目前领先' }, '您目前领先', [[true]]],
  ['that was outbid at once counts, but does not lead', { ...price, isMeWinner: false }, '', [[false]]],
  ['that counts without a word about the price reads it', undefined, '您的出价￥500.00已经生效', [[true]]],
  ['without a reply reads whether it counts', noReply, '您的出价￥500.00已经生效', [[true]]],
  ['that failed without a word reads whether it counts', fail(500, ''), '您的出价￥500.00已经生效', [[true]]],
  ['that was refused reads the price', fail(500, '出价过低'), '', []],
])('a bid %s', async (_, reply, message, calls) => {
  const { bidding, channel, placed, leave } = enter()
  answer(auctionApi.getAuctionPrice, price)
  const bids = hold(auctionApi.auctionNewBid)

  bidding.confirmAmount(500)
  bidding.bid()
  bidding.bid()
  await bids.release(reply)
  expect(bids.sent).toEqual([expect.objectContaining({ auctionItemId: 7, newBidPrice: 500 })])
  expect([bidding.message, bidding.isConfirming, channel.price.currentPrice]).toEqual([message, false, 410])
  expect(placed.mock.calls).toEqual(calls)
  leave()
})

test('a tap on a question that is closing bids nothing', () => {
  const { bidding, leave } = enter()
  const bids = answer(auctionApi.auctionNewBid, price)
  bidding.confirmAmount(500)
  bidding.isConfirming = false
  bidding.bid()
  expect(bids).toEqual([])
  leave()
})

test('an auction that refuses a bid is read again itself', async () => {
  const { bidding, refused, leave } = enter()
  answer(auctionApi.getAuctionPrice, price)
  const bids = hold(auctionApi.auctionNewBid)
  for (const reply of [price, fail(500, '竞价已结束')]) {
    bidding.confirmAmount(500)
    bidding.bid()
    await bids.release(reply)
  }
  expect([bids.sent.length, refused.mock.calls.length]).toEqual([2, 1])
  leave()
})

test('the question keeps its amount until its reply is dealt with, the price read after it included', async () => {
  const { bidding, leave } = enter()
  const prices = hold(auctionApi.getAuctionPrice)
  const bids = hold(auctionApi.auctionNewBid)
  const tryAll = () => {
    bidding.isConfirming = false
    bidding.cancel()
    bidding.press('9')
    bidding.confirmAmount(900)
    expect([bidding.isConfirming, bidding.amount]).toEqual([true, 500])
  }

  bidding.confirmAmount(500)
  bidding.bid()
  tryAll()
  await bids.release(noReply)
  tryAll()
  await prices.release(price)
  expect([bidding.isConfirming, bidding.amount]).toEqual([false, 0])
  leave()
})
