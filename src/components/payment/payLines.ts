import type { AmountLine } from '@/components/order/orderAmounts'
import { isStillValid, redPacketName } from '@/components/order/vouchers'
import { CouponType, type FeeDetail, type OrderCoupon } from '@/serve/order'
import { centsToYuan, formatThousands } from '@/utils/money'

// Lines and sums of a bill. All amounts are in fen, as in the backend's records.

/** Shows an unknown amount as "--". */
export const inYuan = (fen: number | undefined) => (fen === undefined ? '--' : `￥${formatThousands(centsToYuan(fen))}`)
export const deduction = (label: string, fen: number): AmountLine => ({ label, amount: `-${inYuan(fen)}`, kind: 'deduction' })

const redPacketsOf = (coupons: FeeDetail['coupon']) =>
  (coupons ?? [])
    .filter(({ couponType, deductAmount = 0 }) => couponType === CouponType.redPacket && deductAmount > 0)
    .sort((a, b) => Number(b.name === redPacketName) - Number(a.name === redPacketName))

const deducted = (coupons: readonly OrderCoupon[]) => coupons.reduce((sum, { deductAmount = 0 }) => sum + Math.max(0, deductAmount), 0)

export const redPacketTotal = (coupons: FeeDetail['coupon']) => deducted(redPacketsOf(coupons))

/** Automatic deductions: the balance and red packets. */
export const deductionLines = (fees: FeeDetail): AmountLine[] => [
  ...(Number(fees.balancePay) > 0 ? [deduction('余额抵扣', Number(fees.balancePay))] : []),
  ...redPacketsOf(fees.coupon).map(({ name, deductAmount = 0 }) => deduction(name || '金额抵扣', deductAmount)),
]

/** The total deduction by vouchers. Only counts vouchers that the backend has applied. */
export const voucherTotal = (coupons: readonly OrderCoupon[] | null | undefined) =>
  deducted((coupons ?? []).filter(({ couponType, expireDate }) => couponType === CouponType.voucher && isStillValid(expireDate)))
