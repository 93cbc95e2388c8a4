import { CouponType, type OrderInfo } from '@/serve/order'
import { getRemainingMs, readTime } from '@/utils/time'
import { readCoupons, readOrderData } from './readOrder'

/** What came with an auction, and is taken off by itself. Named first. */
export const redPacketName = '红包抵扣'

/** A voucher that was chosen for an order. `amount`: what it is worth, in fen. */
export interface ChosenVoucher {
  couponId: number
  amount: number
  expireDate?: string
}

/** Whether an order is covered before the last of its vouchers, the highest first. Those that have expired are not sent, and do not count. */
export function hasSurplus(byWorth: readonly ChosenVoucher[], payable: number): boolean {
  let left = payable
  const valid = byWorth.filter(({ expireDate }) => isStillValid(expireDate))
  return valid.some(({ amount }, index) => (left -= amount) <= 0 && index < valid.length - 1)
}

/** What an order came with. */
export function keptVouchers(order: OrderInfo): ChosenVoucher[] {
  const { buyerCoupons, sellerCoupons } = readOrderData(order)
  return readCoupons(buyerCoupons || sellerCoupons)
    .filter(({ couponType }) => couponType === CouponType.voucher)
    .map(({ couponId, deductAmount = 0, expireDate }) => ({ couponId, amount: deductAmount, expireDate }))
}

/** Whether something with this date still counts; without one it always does. */
export function isStillValid(expireDate: string | undefined): boolean {
  const end = readTime(expireDate)
  return end === undefined || getRemainingMs(end) > 0
}
