import { amountFault, invalidAmount } from '@/components/form/readAmount'

const lowest = 10

/** The error message for an amount in yuan; empty when it is valid. */
export function findAmountFault(amount: string): string {
  if (amount === invalidAmount) return amountFault
  if (!Number(amount)) return '请输入充值金额'
  return Number(amount) < lowest ? '充值金额不能小于10' : ''
}
