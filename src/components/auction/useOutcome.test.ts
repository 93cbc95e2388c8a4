import { effectScope, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { auctionApi } from '@/serve/auction'
import { answer, noReply } from '@/test-answers'
import { globalData } from '@/utils/globalData'
import { useOutcome } from './useOutcome'
import { usePriceChannel } from './usePriceChannel'

beforeEach(() => void vi.useFakeTimers({ now: 1_800_000_000_000 }))
afterEach(() => {
  vi.useRealTimers()
  globalData.serverTimeOffset = 0
})

test.each([
  ['is asked for past the end by the server, on a phone that runs fast', -60_000, 60],
  ['is asked for at once on a phone that runs slow', 60_000, 0],
  ["follows the phone's clock where nobody has measured it", 0, 0],
])('who has won %s', async (_, offset, seconds) => {
  globalData.serverTimeOffset = offset
  const auctionEnd = Date.now() / 1000 + 5
  const isOver = ref(false)
  let isThere = false
  const asked = answer(auctionApi.getAuctionPrice, () => (isThere ? { currentPrice: 30, auctionEnd } : noReply))
  const scope = effectScope()
  const outcome = scope.run(() => {
    const channel = usePriceChannel(7, () => undefined)
    return { channel, isCertain: useOutcome(() => ({ auctionEnd }), () => isOver.value, channel) }
  })

  isThere = true
  await outcome?.channel.fetchPrice()
  expect(outcome?.isCertain.value).toBe(offset > 0)
  isThere = false
  await vi.advanceTimersByTimeAsync(5000)
  isOver.value = true
  await vi.advanceTimersByTimeAsync(seconds * 1000 + 900)
  expect([outcome?.isCertain.value, asked.length], 'not before the last bids are in').toEqual([offset > 0, 1])
  if (offset <= 0) {
    await vi.advanceTimersByTimeAsync(200)
    expect([outcome?.isCertain.value, asked.length], 'nor without a reply').toEqual([false, 2])
    isThere = true
    await vi.advanceTimersByTimeAsync(2000)
  }
  expect(outcome?.isCertain.value).toBe(true)
  scope.stop()
})
