/*
 * Checks how a bid runs from confirmation to outcome, with a real price channel and held responses
 * of the backend. `enter` opens both in one effect scope, with spies for accepted and refused
 * bids. Holding a response lets a test act while the bid is on its way; `leave` ends the scope.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { auctionApi, type BidResult } from '@/serve/auction'
import { answer, fail, hold, noReply, type Answer } from '@/test-answers'
import { useBidding } from './useBidding'
import { usePriceChannel } from './usePriceChannel'

// The rest of the module stays real; the page just counts as being on top throughout.
vi.mock('@/platform/pages', async (load) => ({ ...(await load<object>()), usePage: () => ({ onTop: { value: true } }) }))

/**
 * The price differs from the bid of 500, so finding 410 in the channel proves that a price from
 * the backend arrived.
 */
const price = { currentPrice: 410, lastBidPrice: '500' }

function enter() {
  const placed = vi.fn()
  const refused = vi.fn()
  const scope = effectScope()
  const opened = scope.run(() => {
    const channel = usePriceChannel(7, () => undefined)
    return { channel, bidding: useBidding({ auctionItemId: 7, channel, isOver: () => false, placed, refused }) }
  })
  // `run` may return undefined by its type; the check rules that out for the code below.
  if (!opened) throw new Error('no bidding')
  return { ...opened, placed, refused, leave: () => scope.stop() }
}

// `placed` gets whether the bid leads: a missing `isMeWinner` counts as leading, an explicit false
// does not. When the outcome is unknown, the loaded price decides, and its `lastBidPrice` of 500
// confirms the bid. A refusal with a message is final, so `placed` isn't called.
test.each<[what: string, reply: Answer<BidResult>, message: string, placed: unknown[][]]>([
  ['shows the message of the backend', { ...price, message: '您目前领先' }, '您目前领先', [[true]]],
  ['that was outbid at once is valid, but does not lead', { ...price, isMeWinner: false }, '', [[false]]],
  ['that is accepted without a price loads the price', undefined, '您的出价￥500.00已经生效', [[true]]],
  ['without a response looks up whether it is valid', noReply, '您的出价￥500.00已经生效', [[true]]],
  ['that failed without a message looks up whether it is valid', fail(500, ''), '您的出价￥500.00已经生效', [[true]]],
  ['that was refused loads the price', fail(500, '出价过低'), '', []],
])('a bid %s', async (_, reply, message, calls) => {
  const { bidding, channel, placed, leave } = enter()
  answer(auctionApi.getAuctionPrice, price)
  const bids = hold(auctionApi.auctionNewBid)

  bidding.confirmAmount(500)
  bidding.bid()
  // The second tap comes before the response and must not send a second bid.
  bidding.bid()
  await bids.release(reply)
  expect(bids.sent).toEqual([expect.objectContaining({ auctionItemId: 7, newBidPrice: 500 })])
  expect([bidding.message, bidding.isConfirming, channel.price.currentPrice]).toEqual([message, false, 410])
  expect(placed.mock.calls).toEqual(calls)
  leave()
})

test('a tap on a closing confirmation sends no bid', () => {
  const { bidding, leave } = enter()
  const bids = answer(auctionApi.auctionNewBid, price)
  bidding.confirmAmount(500)
  bidding.isConfirming = false
  bidding.bid()
  expect(bids).toEqual([])
  leave()
})

test('a refused bid reloads the auction', async () => {
  const { bidding, refused, leave } = enter()
  answer(auctionApi.getAuctionPrice, price)
  const bids = hold(auctionApi.auctionNewBid)
  // Both bids use the same instance, so the second also shows that an accepted bid leaves it ready
  // for another. Only the refusal may call `refused`.
  for (const reply of [price, fail(500, '竞价已结束')]) {
    bidding.confirmAmount(500)
    bidding.bid()
    await bids.release(reply)
  }
  expect([bids.sent.length, refused.mock.calls.length]).toEqual([2, 1])
  leave()
})

test('the confirmation keeps its amount until the response, and the price loaded after it, have arrived', async () => {
  const { bidding, leave } = enter()
  const prices = hold(auctionApi.getAuctionPrice)
  const bids = hold(auctionApi.auctionNewBid)
  // Tries every way to close the confirmation or change its amount; all must be ignored while the
  // outcome is open.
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
  // No response means that the price must be loaded to learn the outcome, so the confirmation
  // stays locked until that price is released too.
  await bids.release(noReply)
  tryAll()
  await prices.release(price)
  expect([bidding.isConfirming, bidding.amount]).toEqual([false, 0])
  leave()
})
