import type { BillRecord } from '@/serve/wallet'
import { broker, collector, seller } from './accounts'
import { fail, now, state, timeText } from './answer'

// Everybody's money, in whole fen. It changes only here, each time with an entry in the history.

/** The wallet, and the deposits for auctions and for offers without what is held. */
export type Pot = 'wallet' | 'auction' | 'offer'

const wallets: Record<number, number> = { [collector]: 128_650, [seller]: 532_000, [broker]: 260_000 }

/** Only who has paid this deposit lists cards for offers. */
const offerDeposits: Record<number, number> = { [collector]: 50_000, [seller]: 50_000 }

const balances = state(() => new Map<string, number>())
const history = state((): (BillRecord & { userId: number; pot: Pot })[] => [])

export function balanceOf(userId: number, pot: Pot): number {
  const first = { wallet: wallets[userId] ?? 0, auction: 20_000, offer: offerDeposits[userId] ?? 0 }[pot]
  return balances.get(`${userId} ${pot}`) ?? first
}

/** `entry`: what the history says about it, with the `type` that the client knows. */
export function changeBalance(userId: number, pot: Pot, by: number, entry: Pick<BillRecord, 'type'> & Partial<BillRecord>) {
  const after = balanceOf(userId, pot) + by
  if (!Number.isSafeInteger(after)) throw new Error(`${by} is no whole number of fen`)
  if (after < 0) fail(500, pot === 'wallet' ? '余额不足' : '保证金余额不足，请先充值')
  balances.set(`${userId} ${pot}`, after)
  const amounts = pot === 'wallet' ? { addBalance: by, after } : { AddAuctionMarginBalance: by, auctionMarginAfter: after }
  history.unshift({ userId, pot, date: timeText(now()), ...amounts, ...entry })
}

/** The latest first. */
export const historyOf = (userId: number, pot: Pot): BillRecord[] => history.filter((entry) => entry.userId === userId && entry.pot === pot)

/** Yuan for a dollar. */
export const usdRate = 7.18
