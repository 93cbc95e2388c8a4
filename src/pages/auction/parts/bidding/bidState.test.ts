/*
 * Checks one auction per state at a fixed time, for which an end of 10 has passed and 90 is still
 * ahead. The first row also shows that the end outranks a deposit that is due.
 */
import { expect, test } from 'vitest'
import { bidState } from './bidState'

test.each([
  ['over', { auctionEnd: 10, isNeedPayMargin: 1 }, true],
  ['open', { auctionEnd: 90 }, true],
  ['verify', { auctionEnd: 90, isNeedPayMargin: 0 }, false],
  ['payDeposit', { auctionEnd: 90, isNeedPayMargin: 1 }, true],
  ['verifyForDeposit', { auctionEnd: 90, isNeedPayMargin: 1 }, false],
  ['lowCredit', { auctionEnd: 90, isNeedPayMargin: 2 }, false],
])('the next step towards a bid is "%s"', (state, auction, isVerified) => {
  expect(bidState(auction, { isVerified }, 50_000)).toBe(state)
})
