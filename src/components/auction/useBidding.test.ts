import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { auctionApi, type BidResult } from '@/serve/auction'
import { answer, fail, hold, noReply, type Answer } from '@/test-answers'
import { useBidding } from './useBidding'
import { usePriceChannel } from './usePriceChannel'

test.each<[what: string, reply: Answer<BidResult>, message: string, times: number]>([
  ['says what the backend says', { currentPrice: 410, lastBidPrice: '500', message: '您目前领先' }, '您目前领先', 1],
  ['that counts without a word about the price reads it', undefined, '您的出价￥500.00已经生效', 1],
  ['without a reply reads whether it counts', noReply, '您的出价￥500.00已经生效', 0],
  ['that was refused reads the price', fail(500, '出价过低'), '', 0],
])('a bid %s', async (_, reply, message, times) => {
  const placed = vi.fn()
  const scope = effectScope()
  const opened = scope.run(() => {
    const channel = usePriceChannel(7, () => undefined)
    return { channel, bidding: useBidding({ auctionItemId: 7, channel, isOver: () => false, placed }) }
  })
  if (!opened) throw new Error('no bidding')
  const { channel, bidding } = opened
  answer(auctionApi.getAuctionPrice, { currentPrice: 410, lastBidPrice: '500' })
  const bids = hold(auctionApi.auctionNewBid)

  bidding.confirmAmount(500)
  bidding.bid()
  bidding.bid()
  await bids.release(reply)
  expect(bids.sent).toEqual([expect.objectContaining({ auctionItemId: 7, newBidPrice: 500 })])
  expect([bidding.message, bidding.isConfirming, channel.price.currentPrice]).toEqual([message, false, 410])
  expect(placed).toHaveBeenCalledTimes(times)
  scope.stop()
})
