// @vitest-environment node
import { expect, test } from 'vitest'
import { incrementOf, nextBids, placeBid, type Standing } from './bidding'

/**
 * Plain user ids, since the bidding rules only compare them.
 */
const [a, b, c, d] = [1, 2, 3, 4]

test('the higher limit leads, at the lowest price that beats the other one', () => {
  let standing: Standing = { price: 1 }
  // Carries the standing from one bid to the next, so the order of the expectations matters. A
  // refused bid leaves it unchanged.
  const bid = (userId: number, limit: number) => {
    const placed = placeBid(standing, userId, limit)
    if (!placed) return 'refused'
    standing = placed.standing
    return [standing.leader?.userId, standing.price, placed.steps.length]
  }
  expect(bid(a, 100)).toEqual([a, 1, 1])
  // The proxy bid for `a` answers 60 with 60 + 5, which makes two steps. The next bid must then
  // reach 70.
  expect(bid(b, 60)).toEqual([a, 65, 2])
  expect(bid(b, 69.99)).toBe('refused')
  // On equal limits the earlier leader stays, and 100 + 10 is capped at their limit.
  expect(bid(c, 100)).toEqual([a, 100, 2])
  expect(bid(d, 150)).toEqual([d, 110, 1])
  // The leader can raise their limit without raising the price, but can't lower it.
  expect(bid(d, 150)).toBe('refused')
  // No step, because raising one's own limit isn't a visible bid.
  expect(bid(d, 200)).toEqual([d, 110, 0])
  expect(bid(a, NaN)).toBe('refused')
  expect(nextBids(standing, a)).toEqual([120, 130, 140])
  // The leader's next bids start above their own limit of 200, not above the price of 110.
  expect(nextBids(standing, d)).toEqual([215, 230, 245])
})

test.each([
  [1, 1],
  [19.99, 1],
  [20, 2],
  [40, 5],
  [99.99, 5],
  [100, 10],
  [200, 15],
  [500, 25],
  [1000, 50],
  [2000, 100],
  [5000, 200],
  [10_000, 250],
])('from %d yuan on bids rise by %d', (price, increment) => expect(incrementOf(price)).toBe(increment))
