import type { StoredUserInfo } from '@/serve/user'

/** The destination of a withdrawal: the bank card or the Alipay account. */
export const WithdrawType = { bank: 0, aliPay: 1 } as const
export type WithdrawType = (typeof WithdrawType)[keyof typeof WithdrawType]

/** Reads the type from a page's query. */
export const readWithdrawType = (value: unknown): WithdrawType =>
  Number(value) === WithdrawType.aliPay ? WithdrawType.aliPay : WithdrawType.bank

interface AliPayRule {
  isEnableAliPayAccounts: boolean
  /** Comma-separated user ids; empty for all users. */
  canAliPayAccountIds: string
}

export const canUseAliPay = (userId: number, { isEnableAliPayAccounts, canAliPayAccountIds }: AliPayRule): boolean =>
  userId !== 0 && isEnableAliPayAccounts && (canAliPayAccountIds === '' || canAliPayAccountIds.split(',').includes(String(userId)))

export const payoutNames: Record<WithdrawType, string> = { [WithdrawType.bank]: '银行卡', [WithdrawType.aliPay]: '支付宝' }

export const cardKind = ({ bankAccountType }: Pick<StoredUserInfo, 'bankAccountType'>) =>
  bankAccountType === 'DEBIT' ? '储蓄卡' : '信用卡'

const minFen = 100

/** Whether an amount is large enough for a withdrawal. */
export const isEnough = (fen: number) => fen > minFen
export const lowestText = '最低提现金额需1.00元以上'
