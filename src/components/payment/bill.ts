import type { AmountLine } from '@/components/order/orderAmounts'
import { toast } from '@/platform/dialogs'
import { holdTaps } from '@/platform/taps'
import { inYuan } from './payLines'

/** Everything that payers see before they pay. Amounts in fen. A page has no bill while any part is unknown. */
export interface Bill {
  /** To pay by the selected payment method. */
  due: number
  /** Deducted from the wallet, whatever payment method is selected. */
  fromBalance: number
  /** The parts of the amounts, where a page shows them. */
  lines?: readonly AmountLine[]
  /** The cards and terms of the trade. */
  deal?: unknown
  /** The payer's own cards that go to the other side, as text; empty for a sale. */
  given?: string
  /** The receiver's address. */
  to?: unknown
}

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** A message that names the difference between two bills; undefined when they are equal. */
export function findChange(seen: Bill, now: Bill): string | undefined {
  if (!isSame(seen.deal, now.deal)) return '对方修改了交易内容'
  if (seen.due !== now.due) return `应付金额已变为 ${inYuan(now.due)}`
  if (seen.fromBalance !== now.fromBalance) return `余额抵扣已变为 ${inYuan(now.fromBalance)}`
  if (!isSame(seen.to, now.to)) return '收货地址有变化'
  return isSame(seen.lines, now.lines) ? undefined : '费用明细有变化'
}

/**
 * Compares the newest bill with the one that the user saw, right before paying. If they differ, shows the difference, and the user
 * has to tap again.
 */
export function isBillUnchanged(seen: Bill, now: Bill | undefined): boolean {
  const change = now && findChange(seen, now)
  if (now && !change) return true
  holdTaps()
  toast(change ? `${change}，请核对后再支付` : '网络异常，请重试', { duration: 3000 })
  return false
}
