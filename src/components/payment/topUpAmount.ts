/** Whole yuan, as far as what was typed holds any; a single 0 stays. */
export function cleanTopUpAmount(typed: string): string {
  const digits = typed.replace(/\D/g, '').replace(/^00+/, '')
  return digits.startsWith('0') ? String(Number(digits)) : digits
}

const lowest = 10

/** What is wrong with an amount in yuan; empty when it can be paid. */
export function findAmountFault(amount: string): string {
  if (!Number(amount)) return '请输入充值金额'
  return Number(amount) < lowest ? '充值金额不能小于10' : ''
}
