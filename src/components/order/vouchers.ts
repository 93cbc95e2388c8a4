import { CouponType, type OrderInfo } from '@/serve/order'
import { getRemainingMs, readTime } from '@/utils/time'
import { readCoupons, readOrderData } from './readOrder'

/** The backend's name for red packets, which are deducted automatically. */
export const redPacketName = '红包抵扣'

/** `amount` is in fen. */
export interface ChosenVoucher {
  couponId: number
  amount: number
  expireDate?: string
}

/**
 * Whether the last vouchers are superfluous, because the earlier ones already cover the order. `byWorth` must start with the highest
 * amount. Expired vouchers don't count: they are not sent.
 */
export function hasSurplus(byWorth: readonly ChosenVoucher[], payable: number): boolean {
  let left = payable
  const valid = byWorth.filter(({ expireDate }) => isStillValid(expireDate))
  return valid.some(({ amount }, index) => (left -= amount) <= 0 && index < valid.length - 1)
}

/** The vouchers stored with an order. */
export function storedVouchers(order: OrderInfo): ChosenVoucher[] {
  const { buyerCoupons, sellerCoupons } = readOrderData(order)
  return readCoupons(buyerCoupons || sellerCoupons)
    .filter(({ couponType }) => couponType === CouponType.voucher)
    .map(({ couponId, deductAmount = 0, expireDate }) => ({ couponId, amount: deductAmount, expireDate }))
}

/** Whether an expiry date lies ahead. Without a date the answer is true. */
export function isStillValid(expireDate: string | undefined): boolean {
  const end = readTime(expireDate)
  return end === undefined || getRemainingMs(end) > 0
}
