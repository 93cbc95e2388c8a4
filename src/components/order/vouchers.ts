import type { OrderCoupon } from '@/serve/order'
import { getRemainingMs, readTime } from '@/utils/time'

/** A voucher that was chosen for an order. `amount`: what it is worth, in fen. */
export interface ChosenVoucher {
  couponId: number
  amount: number
  expireDate?: string
}

/**
 * Whether vouchers were chosen that the order no longer needs: those of higher worth already cover it. Expired ones are not sent,
 * so they do not count either.
 */
export function hasSurplus(chosen: readonly ChosenVoucher[], payable: number): boolean {
  let left = payable
  const byWorth = [...chosen].sort((a, b) => b.amount - a.amount)
  return byWorth.some(({ amount }, index) => (left -= amount) <= 0 && index < byWorth.length - 1)
}

/** What an order came with. */
export const keptVouchers = (coupons: readonly OrderCoupon[]): ChosenVoucher[] =>
  coupons.filter(({ couponType }) => couponType === 2).map(({ couponId, deductAmount = 0, expireDate }) => ({ couponId, amount: deductAmount, expireDate }))

/** Whether something with this date still counts; without one it always does. */
export function isStillValid(expireDate: string | undefined): boolean {
  const end = readTime(expireDate)
  return end === undefined || getRemainingMs(end) > 0
}
