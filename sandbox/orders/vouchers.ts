/*
 * Keeps each user's vouchers in shared state and turns chosen ones into coupons of an order.
 * Calculating a deduction changes nothing; a voucher is used up only when spendVouchers writes an
 * order id on it, after which isUsable rejects it.
 */
import { CouponType, type DiscountCoupon, type OrderCoupon } from '@/serve/order'
import { collector } from '../accounts'
import { now, state, getOrCreate, timeText } from '../answer'

// Vouchers for orders from the platform's own auctions.

const day = 86_400_000

/**
 * Takes yuan and stores fen. Negative days make a sample that has already expired.
 */
const create = (couponId: number, yuan: number, days: number, leastYuan = 0): DiscountCoupon => ({
  couponId,
  name: leastYuan ? `满${leastYuan}减${yuan}竞价抵用券` : `${yuan}元竞价抵用券`,
  amount: yuan * 100,
  rule: leastYuan
    ? JSON.stringify({ ruleText: `订单满${leastYuan}元可用，每笔订单可叠加使用。`, min_order_amt: leastYuan * 100 })
    : undefined,
  expireDate: timeText(now() + days * day),
})

const vouchers = state(
  () =>
    new Map<number, DiscountCoupon[]>([
      [collector, [create(1, 50, 30), create(2, 30, 30), create(3, 20, 12, 50), create(4, 10, 3), create(5, 100, -2, 300)]],
    ]),
)

export const vouchersOf = (userId: number) => getOrCreate(vouchers, userId, () => [])

/**
 * Compares texts, so it depends on timeText producing a format that sorts by time. No date means
 * no expiry.
 */
const hasExpired = ({ expireDate }: DiscountCoupon) => expireDate !== undefined && expireDate < timeText(now())

export const isUsable = (voucher: DiscountCoupon) => !voucher.orderId && !hasExpired(voucher)

/** Applies the chosen vouchers to an amount in fen, largest first, until nothing is left to pay. */
export function applyVouchers(userId: number, couponIds: readonly number[], amount: number): OrderCoupon[] {
  // Shared by the steps of the map, which therefore must run after sorting. For 6000 fen, vouchers
  // of 5000 and 3000 deduct 5000 and 1000.
  let left = amount
  const chosen = vouchersOf(userId).filter((voucher) => couponIds.includes(voucher.couponId) && isUsable(voucher))
  return chosen
    .toSorted((a, b) => b.amount - a.amount)
    .map(({ couponId, name, amount: value, expireDate }) => {
      const deductAmount = Math.min(left, value)
      left -= deductAmount
      return { couponId, couponType: CouponType.voucher, name, deductAmount, expireDate }
    })
}

export function spendVouchers(userId: number, applied: readonly OrderCoupon[], orderId: number) {
  for (const voucher of vouchersOf(userId)) if (applied.some(({ couponId }) => couponId === voucher.couponId)) voucher.orderId = orderId
}
