import type { ChosenVoucher } from '@/components/order/vouchers'
import type { DiscountCoupon } from '@/serve/order'
import { asNumber, asRecord, asText, readJson } from '@/platform/records'
import { formatTime, readTime } from '@/utils/time'

/** A voucher as its page shows it. */
export interface Voucher extends DiscountCoupon {
  descs: string
  /** What an order has to come to, in whole yuan. */
  minOrderAmtYuan: number
}

const asRule = asRecord({ ruleText: asText, min_order_amt: asNumber })

export function readVoucher(coupon: DiscountCoupon): Voucher {
  // One that nobody can read counts as none.
  const { ruleText, min_order_amt: least = 0 } = readJson(coupon.rule, asRule) ?? {}
  return { ...coupon, descs: ruleText || '暂无规则', minOrderAmtYuan: Math.round(least / 100) }
}

/** "2026-01-31 16:00:00到期"; empty for one that never expires. */
export function expiryText({ expireDate }: DiscountCoupon): string {
  const time = readTime(expireDate)
  return time === undefined ? '' : `${formatTime(time)}到期`
}

const isSame = (voucher: ChosenVoucher) => (other: ChosenVoucher) => other.couponId === voucher.couponId

export const isTicked = (ticked: readonly ChosenVoucher[], voucher: ChosenVoucher) => ticked.some(isSame(voucher))

/** In the order of their ticking. */
export const toggleTick = (ticked: readonly ChosenVoucher[], voucher: ChosenVoucher): ChosenVoucher[] =>
  isTicked(ticked, voucher) ? ticked.filter((other) => !isSame(voucher)(other)) : [...ticked, voucher]
