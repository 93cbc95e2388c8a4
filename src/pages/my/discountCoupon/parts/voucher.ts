import type { ChosenVoucher } from '@/components/order/vouchers'
import type { DiscountCoupon } from '@/serve/order'
import { asNumber, asRecord, asText, readJson } from '@/platform/records'
import { formatTime, readTime } from '@/utils/time'

export interface Voucher extends DiscountCoupon {
  descs: string
  /** The order's minimum amount in whole yuan. */
  minOrderAmtYuan: number
}

const asRule = asRecord({ ruleText: asText, min_order_amt: asNumber })

export function readVoucher(coupon: DiscountCoupon): Voucher {
  // An invalid rule counts as no rule.
  const { ruleText, min_order_amt: minAmount = 0 } = readJson(coupon.rule, asRule) ?? {}
  return { ...coupon, descs: ruleText || '暂无规则', minOrderAmtYuan: Math.round(minAmount / 100) }
}

/** "2026-01-31 16:00:00到期". Empty for a voucher that never expires. */
export function expiryText({ expireDate }: DiscountCoupon): string {
  const time = readTime(expireDate)
  return time === undefined ? '' : `${formatTime(time)}到期`
}

const isSame = (voucher: ChosenVoucher) => (other: ChosenVoucher) => other.couponId === voucher.couponId

export const isTicked = (ticked: readonly ChosenVoucher[], voucher: ChosenVoucher) => ticked.some(isSame(voucher))

/** Adds or removes a voucher. Keeps the order of selection. */
export const toggleTick = (ticked: readonly ChosenVoucher[], voucher: ChosenVoucher): ChosenVoucher[] =>
  isTicked(ticked, voucher) ? ticked.filter((other) => !isSame(voucher)(other)) : [...ticked, voucher]
