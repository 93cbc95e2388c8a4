import type { AmountLine } from '@/components/order/orderAmounts'
import { toast } from '@/platform/dialogs'
import { holdTaps } from '@/platform/taps'
import { inYuan } from './payLines'

/** All that a payer is shown before they pay, in fen. There is none while a part of it is unknown. */
export interface Bill {
  /** Left to pay by the way that is chosen. */
  due: number
  /** Comes out of the wallet, whichever way is chosen. */
  fromBalance: number
  /** What the two are made of, where they don't tell by themselves. */
  lines?: readonly AmountLine[]
  /** What is bought, on which terms. */
  deal?: unknown
  /** The payer's own cards that go to the other side; empty for a sale. */
  given?: string
  /** Where it goes. */
  to?: unknown
}

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** What differs from the bill that the payer has seen; nothing when it is still the same. */
export function findChange(seen: Bill, now: Bill): string | undefined {
  if (!isSame(seen.deal, now.deal)) return '对方修改了交易内容'
  if (seen.due !== now.due) return `应付金额已变为 ${inYuan(now.due)}`
  if (seen.fromBalance !== now.fromBalance) return `余额抵扣已变为 ${inYuan(now.fromBalance)}`
  if (!isSame(seen.to, now.to)) return '收货地址有变化'
  return isSame(seen.lines, now.lines) ? undefined : '费用明细有变化'
}

/** Asked with the newest bill right before something is paid. If it is not the one that the payer has seen, they are told, and tap again. */
export function isStill(seen: Bill, now: Bill | undefined): boolean {
  const change = now && findChange(seen, now)
  if (now && !change) return true
  holdTaps()
  toast(change ? `${change}，请核对后再支付` : '网络异常，请重试', { duration: 3000 })
  return false
}
