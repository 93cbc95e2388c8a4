import { Big } from 'big.js'
import type { FeeDetail, OrderCoupon } from '@/serve/order'
import { formatThousands } from '@/utils/money'
import { getRemainingMs, readTime } from '@/utils/time'

/** A line of what has to be paid. */
export interface PayLine {
  label: string
  text: string
  /** Taken off the price. */
  isDeduction?: boolean
}

export const inYuan = (fen: Big | number) => `￥${formatThousands(new Big(fen).div(100).toString())}`
export const deduction = (label: string, fen: number): PayLine => ({ label, text: `-${inYuan(fen)}`, isDeduction: true })

const redPacketName = '红包抵扣'

const redPacketsOf = ({ coupon }: FeeDetail) =>
  (coupon ?? [])
    .filter(({ couponType, deductAmount = 0 }) => couponType === 1 && deductAmount > 0)
    .sort((a, b) => Number(b.name === redPacketName) - Number(a.name === redPacketName))

const deducted = (coupons: readonly OrderCoupon[]) => coupons.reduce((sum, { deductAmount = 0 }) => sum + Math.max(0, deductAmount), 0)

/** In fen. */
export const redPacketTotal = (fees: FeeDetail) => deducted(redPacketsOf(fees))

/** What comes off by itself: the balance, and red packets. */
export const deductionLines = (fees: FeeDetail): PayLine[] => [
  ...(Number(fees.balancePay) > 0 ? [deduction('余额抵扣', Number(fees.balancePay))] : []),
  ...redPacketsOf(fees).map(({ name, deductAmount = 0 }) => deduction(name || '金额抵扣', deductAmount)),
]

// Vouchers are chosen.

/** Whether a voucher with this date still counts. */
export function isStillValid(expireDate: string | undefined): boolean {
  const end = readTime(expireDate)
  return end === undefined || getRemainingMs(end) > 0
}

/** In fen, as the backend applied them. */
export const voucherTotal = (coupons: readonly OrderCoupon[] | null | undefined) =>
  deducted((coupons ?? []).filter(({ couponType, expireDate }) => couponType === 2 && isStillValid(expireDate)))
