/*
 * Checks the shared auction rules at the exact moments where their answers change. Times are
 * passed in explicitly, so no test waits or depends on the real clock. Only the offset between
 * phone and server is global state, which the bidder cases set and `afterEach` resets.
 */
import { afterEach, expect, test } from 'vitest'
import { globalData } from '@/utils/globalData'
import { bidStanding, countdownEnd, describeDelay, isAuctionOver, standingWords, type BidAuction } from './rules'

afterEach(() => void (globalData.serverTimeOffset = 0))

const at = (seconds: number) => seconds * 1000

test('a delay auction counts down to its planned end, then to the extended one', () => {
  const auction = { isDelayAuctionType: 1, rawTimeEnd: 100, auctionEnd: 400 }
  // An end counts as reached at its exact second: at 99.9 the planned end 100 is still ahead, at
  // 100 the countdown moves on to 400.
  const seen = [99.9, 100, 399.9, 400].map((second) => [
    countdownEnd(auction, at(second)),
    describeDelay(auction, at(second)),
    isAuctionOver(auction, at(second)),
  ])
  expect(seen).toEqual([
    [100, '(未延时)', false],
    [400, '(延时1次)', false],
    [400, '(延时1次)', false],
    [400, '(延时1次)', true],
  ])
  // With both ends at 100 there is no extension, so reaching the planned end must not be described
  // as a delay.
  const onTime = { ...auction, auctionEnd: 100 }
  expect([isAuctionOver(onTime, at(100)), describeDelay(onTime, at(100))]).toEqual([true, '(未延时)'])
  // The loaded end 100 is not reached yet, but the smaller of both ends wins, so the countdown
  // never runs past the real end.
  expect(countdownEnd({ auctionEnd: 50, loadedEnd: 100 }, at(10)), 'an end moved forward').toBe(50)
})

// The auction ends at 100. `offset`: seconds that the server's clock is ahead of the phone's.
test.each<[what: string, auction: Partial<BidAuction>, phone: { now: number; offset?: number }, text: string | undefined]>([
  ['the lead in a running auction', { isMeWinner: true }, { now: 99 }, '您领先'],
  ['a lost lead', {}, { now: 99 }, '已被超过'],
  ['nothing without a bid', { lastBidPrice: '0', readAt: at(101) }, { now: 200 }, undefined],
  ['no win before the result was loaded', { isMeWinner: true, readAt: at(99) }, { now: 200 }, '等待结果'],
  ['no win while the last bids may still arrive', { isMeWinner: true, readAt: at(100.9) }, { now: 200 }, '等待结果'],
  ['a win with an unpaid order', { isMeWinner: true, readAt: at(101), orderStatus: 1 }, { now: 101 }, '您已中标'],
  ['a win before there is an order', { isMeWinner: true, readAt: at(101) }, { now: 101 }, '您已中标'],
  ['a defeat', { readAt: at(101), orderStatus: 5 }, { now: 101 }, '未中标'],
  ['a win that was not paid in time', { isMeWinner: true, readAt: at(101), orderStatus: -10 }, { now: 101 }, '超时未付款'],
  ['a win with a cancelled order', { isMeWinner: true, readAt: at(101), orderStatus: 5 }, { now: 101 }, '订单已取消'],
  ['no win in an auction removed before its end', { isMeWinner: true, orderStatus: -100 }, { now: 50 }, '已下架'],
  ['no early win on a phone whose clock is fast', { isMeWinner: true, readAt: at(150) }, { now: 150, offset: -60 }, '等待结果'],
  ['a win on a phone whose clock is slow', { isMeWinner: true, readAt: at(50) }, { now: 50, offset: 60 }, '您已中标'],
])('a bidder sees %s', (_, fields, { now, offset = 0 }, text) => {
  // The offset moves the moment from which `readAt` proves a final result: 101 s by the phone
  // without one, 161 s at -60, 41 s at 60. So data read at 150 is too early on the fast phone,
  // while data read at 50 is final on the slow one.
  globalData.serverTimeOffset = offset * 1000
  const auction = { auctionEnd: 100, lastBidPrice: '40', ...fields }
  const standing = bidStanding(auction, at(now))
  expect(standingWords[standing]?.text).toBe(text)
  // A final result must also stop the countdown, even if `now` is before the end, as for the
  // removed auction at 50.
  if (/中标|付款|取消|下架/.test(text ?? '')) expect(isAuctionOver(auction, at(now)), 'the countdown has stopped').toBe(true)
})
