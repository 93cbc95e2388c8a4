import { auctionApi } from '@/serve/auction'
import type { LoadOptions } from '@/serve/operation'
import { orderApi } from '@/serve/order'
import { walletApi, type BillHistoryQuery, type BillRecord } from '@/serve/wallet'
import { multiplyDecimal } from '@/utils/money'
import { changeOf } from './bills'
import { isEnough, lowestText } from './payout'
import { readLockedProfit } from './readLockedProfit'

/** The wallet, the deposit for auctions, or the deposit for offers. */
export type AccountType = 'wallet' | 'auction' | 'offer'

type HistoryPart = Pick<BillHistoryQuery, 'types' | 'histType'>

/** Query fields that select withdrawals from the history. */
export const withdrawalsOf: Record<AccountType, HistoryPart> = {
  wallet: { types: [1] },
  auction: { histType: 1, types: [16] },
  offer: { histType: 2 },
}

export const sendWithdrawal = { wallet: walletApi.withdraw, auction: walletApi.marginWithdraw, offer: walletApi.quoteMarginWithdraw }

/** The amount available for withdrawal, in fen. Undefined when the request failed. */
export async function readWithdrawable(accountType: AccountType, loadOptions: LoadOptions): Promise<number | undefined> {
  if (accountType !== 'wallet') {
    const reply = await auctionApi.getMarginBalance(undefined, loadOptions)
    return reply?.resultCode === 200 && reply.data
      ? (reply.data[accountType === 'offer' ? 'marginOffer' : 'marginBalance'] ?? 0)
      : undefined
  }
  const isLocked = await readLockedProfit(loadOptions)
  if (isLocked === undefined) return undefined
  const reply = await orderApi.getBalance({}, loadOptions)
  return reply?.resultCode === 200 && reply.data ? (reply.data[isLocked ? 'subTotalAvailableBalance' : 'availableBalance'] ?? 0) : undefined
}

/** The error message for an amount in yuan; undefined when it is valid. */
export function findWithdrawalFault(yuan: string): string | undefined {
  const fen = multiplyDecimal(yuan, 100)
  if (!isEnough(fen)) return lowestText
  // Rounding hides digits after the fourth decimal place of a yuan.
  return Number.isInteger(Number(fen.toFixed(2))) ? undefined : '仅支持分以上单位的提现'
}

/** Identifies an entry by date and amount, because entries have no id. */
const keyOf = (accountType: AccountType, bill: BillRecord) =>
  `${bill.date} ${changeOf(accountType === 'wallet' ? 'wallet' : 'deposit', bill)}`

/** The latest withdrawals, including payouts and refunds of earlier ones, as keys. */
export async function readWithdrawals(accountType: AccountType): Promise<Set<string> | undefined> {
  const reply = await walletApi.withdrawHistory({ pageNumber: 1, pageSize: 10, ...withdrawalsOf[accountType] })
  return reply?.resultCode === 200 ? new Set((reply.data ?? []).map((bill) => keyOf(accountType, bill))) : undefined
}

/**
 * Whether a new withdrawal of this amount exists. Payouts and refunds of earlier ones don't match, because their balance change
 * differs.
 */
export const isNewWithdrawal = (known: ReadonlySet<string>, now: ReadonlySet<string>, amount: number) =>
  [...now].some((name) => !known.has(name) && name.endsWith(` ${-amount}`))
