import { addDecimal } from '@/utils/money'

// Bidding rules. All amounts are in yuan.

/** Bid increments by price: [from, increment]. */
const bands = [
  [10_000, 250],
  [5000, 200],
  [2000, 100],
  [1000, 50],
  [500, 25],
  [200, 15],
  [100, 10],
  [40, 5],
  [20, 2],
] as const

/** The minimum increment for a bid above this price. */
export const incrementOf = (price: number) => bands.find(([from]) => price >= from)?.[1] ?? 1

const raise = (price: number) => addDecimal(price, incrementOf(price))

export interface Standing {
  price: number
  /** Undefined before the first bid. `limit`, the leader's maximum bid, is hidden from others. */
  leader?: { userId: number; limit: number }
}

/** The next valid amounts for a user, lowest first. */
export function nextBids({ price, leader }: Standing, userId: number, count = 3): number[] {
  const bids = [leader?.userId === userId ? raise(leader.limit) : leader ? raise(price) : price]
  while (bids.length < count) bids.push(raise(bids.at(-1) ?? price))
  return bids
}

interface Step {
  userId: number
  price: number
  isProxyBid: boolean
}

/**
 * Places a proxy bid up to `limit`. The higher limit leads (of two equal ones the earlier), at the lowest price that beats
 * the other. Returns undefined if the bid is too low.
 */
export function placeBid(standing: Standing, userId: number, limit: number): { standing: Standing; steps: Step[] } | undefined {
  const { price, leader } = standing
  const [least = price] = nextBids(standing, userId, 1)
  if (!(limit >= least)) return undefined
  const challenger = { userId, limit }
  if (!leader) return { standing: { price, leader: challenger }, steps: [{ userId, price, isProxyBid: false }] }
  if (leader.userId === userId) return { standing: { price, leader: challenger }, steps: [] }
  if (limit > leader.limit) {
    const reached = Math.min(limit, raise(leader.limit))
    return { standing: { price: reached, leader: challenger }, steps: [{ userId, price: reached, isProxyBid: false }] }
  }
  const defended = Math.min(leader.limit, raise(limit))
  const steps = [
    { userId, price: limit, isProxyBid: false },
    { userId: leader.userId, price: defended, isProxyBid: true },
  ]
  return { standing: { price: defended, leader }, steps }
}
