import { expect, test } from 'vitest'
import { bidState, countdownEnd, describeDelay, isAuctionOver } from './rules'

const at = (seconds: number) => seconds * 1000

test('a delay auction counts down to its planned end, then to the moved one', () => {
  const auction = { isDelayAuctionType: 1, rawTimeEnd: 100, auctionEnd: 400 }
  const seen = [99.9, 100, 399.9, 400].map((second) => [countdownEnd(auction, at(second)), describeDelay(auction, at(second)), isAuctionOver(auction, at(second))])
  expect(seen).toEqual([
    [100, '(未延时)', false],
    [400, '(延时1次)', false],
    [400, '(延时1次)', false],
    [400, '(延时1次)', true],
  ])
  const onTime = { ...auction, auctionEnd: 100 }
  expect([isAuctionOver(onTime, at(100)), describeDelay(onTime, at(100))]).toEqual([true, '(未延时)'])
  expect(countdownEnd({ auctionEnd: 50, heldEnd: 100 }, at(10)), 'an end moved forward').toBe(50)
})

test.each([
  ['over', { auctionEnd: 10, isNeedPayMargin: 1 }, true],
  ['open', { auctionEnd: 90 }, true],
  ['verify', { auctionEnd: 90, isNeedPayMargin: 0 }, false],
  ['payDeposit', { auctionEnd: 90, isNeedPayMargin: 1 }, true],
  ['verifyForDeposit', { auctionEnd: 90, isNeedPayMargin: 1 }, false],
  ['lowCredit', { auctionEnd: 90, isNeedPayMargin: 2 }, false],
])('the way to a bid is "%s"', (state, auction, isVerified) => {
  expect(bidState(auction, { isVerified }, at(50))).toBe(state)
})
