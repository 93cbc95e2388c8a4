/*
 * Reduces an auction and the user's verification to a single next step, which also gives the
 * button's label and whether it can be pressed. The order of the checks is the priority: end,
 * credit, deposit, identity.
 */
import { isAuctionOver } from '@/components/auction/rules'
import type { AuctionDetail } from '@/serve/auction'
import { serverNow } from '@/utils/clock'

const bidStates = {
  over: { label: '已结束' },
  lowCredit: { label: '信用分不足，无法竞价' },
  payDeposit: { label: '交保证金' },
  verifyForDeposit: { label: '交保证金' },
  verify: { label: '竞价' },
  open: { label: '竞价' },
} as const

export type BidState = keyof typeof bidStates

/** The user's next step towards a bid. */
export function bidState(
  auction: Pick<AuctionDetail, 'auctionEnd' | 'isNeedPayMargin'>,
  me: { isVerified: boolean },
  now = serverNow(),
): BidState {
  if (isAuctionOver(auction, now)) return 'over'
  // Must come before the next check, because 2 is truthy too and would be taken for a deposit that
  // is due.
  if (auction.isNeedPayMargin === 2) return 'lowCredit'
  if (auction.isNeedPayMargin) return me.isVerified ? 'payDeposit' : 'verifyForDeposit'
  return me.isVerified ? 'open' : 'verify'
}

export const bidLabel = (state: BidState) => bidStates[state].label
export const canAct = (state: BidState) => state !== 'over' && state !== 'lowCredit'
