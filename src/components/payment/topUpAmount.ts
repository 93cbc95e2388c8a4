import { amountFault, unreadable } from '@/components/form/readAmount'

const lowest = 10

/** What is wrong with an amount in yuan; empty when it can be paid. */
export function findAmountFault(amount: string): string {
  if (amount === unreadable) return amountFault
  if (!Number(amount)) return '请输入充值金额'
  return Number(amount) < lowest ? '充值金额不能小于10' : ''
}
