import type { BillRecord } from '@/serve/wallet'
import { broker, collector, seller } from './accounts'
import { fail, now, state, timeText } from './answer'

// The users' balances in fen. They change only here, so that each change has an entry in the history.

/** The wallet, and the deposits for auctions and for offers. Deposits exclude amounts on hold. */
export type BalanceKind = 'wallet' | 'auction' | 'offer'

const wallets: Record<number, number> = { [collector]: 128_650, [seller]: 532_000, [broker]: 260_000 }

/** Users need this deposit to list cards for offers. */
const offerDeposits: Record<number, number> = { [collector]: 50_000, [seller]: 50_000 }

const firstDeposit = 20_000

const balances = state(() => new Map<string, number>())

type Entry = Pick<BillRecord, 'type'> & Partial<BillRecord>

/** The collector's initial history, newest first. */
const initialHistory: [kind: BalanceKind, days: number, by: number, entry: Entry][] = [
  ['wallet', 1, -12_000, { type: 3, desc: '支付订单', title: '2018 Verdane Heritage 雷米·福尔坦 新秀签字', orderNo: '1766280000100' }],
  ['wallet', 2, 50_000, { type: 4, desc: '余额充值' }],
  ['wallet', 4, 30_000, { type: 1, desc: '提现失败[收款人姓名与账户不符]', addFrozeWithdraw: -30_000 }],
  ['wallet', 5, -30_000, { type: 1, desc: '提现', addFrozeWithdraw: 30_000, accountNo: '6228480402564890018', bankName: '中国农业银行' }],
  ['wallet', 9, 8800, { type: 5, desc: '订单退款', orderNo: '1765600000100' }],
  ['wallet', 12, 36_500, { type: 18, desc: '竞价成交(500015)' }],
  ['wallet', 20, 0, { type: 1, desc: '提现', addFrozeWithdraw: 20_000, accountNo: '6228480402564890018', bankName: '中国农业银行' }],
  ['auction', 3, 0, { type: 13, desc: '释放竞价保证金(500015)', AddAuctionMarginInUse: -5000 }],
  ['auction', 6, 0, { type: 12, desc: '占用竞价保证金(500015)', AddAuctionMarginInUse: 5000 }],
  ['auction', 30, 20_000, { type: 14, desc: '保证金充值' }],
  ['offer', 15, 50_000, { type: 14, desc: '保证金充值' }],
]

const describeChange = (kind: BalanceKind, by: number, after: number) =>
  kind === 'wallet' ? { addBalance: by, after } : { AddAuctionMarginBalance: by, auctionMarginAfter: after }

const history = state((): (BillRecord & { userId: number; kind: BalanceKind })[] => {
  const left: Record<BalanceKind, number> = { wallet: wallets[collector] ?? 0, auction: firstDeposit, offer: offerDeposits[collector] ?? 0 }
  return initialHistory.map(([kind, days, by, entry]) => {
    const after = left[kind]
    left[kind] -= by
    return { userId: collector, kind, date: timeText(now() - days * 86_400_000), ...describeChange(kind, by, after), ...entry }
  })
})

export function balanceOf(userId: number, kind: BalanceKind): number {
  const first = { wallet: wallets[userId] ?? 0, auction: firstDeposit, offer: offerDeposits[userId] ?? 0 }[kind]
  return balances.get(`${userId} ${kind}`) ?? first
}

/** Changes a balance. `entry`: additional fields of the history entry; its `type` must be known to the client. */
export function changeBalance(userId: number, kind: BalanceKind, by: number, entry: Entry) {
  const after = balanceOf(userId, kind) + by
  if (!Number.isSafeInteger(after)) throw new Error(`${by} is no whole number of fen`)
  if (after < 0) fail(500, kind === 'wallet' ? '余额不足' : '保证金余额不足，请先充值')
  balances.set(`${userId} ${kind}`, after)
  history.unshift({ userId, kind, date: timeText(now()), ...describeChange(kind, by, after), ...entry })
}

/** Newest first. */
export const historyOf = (userId: number, kind: BalanceKind): BillRecord[] =>
  history.filter((entry) => entry.userId === userId && entry.kind === kind)

/** Yuan per US dollar. */
export const usdRate = 7.18
