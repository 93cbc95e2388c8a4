import type { StoredUserInfo } from '@/serve/user'

/** Where money that is taken out goes: 0 to the bound bank card, 1 to the Alipay account. */
export type WithdrawType = 0 | 1

interface AliPayRule {
  isEnableAliPayAccounts: boolean
  /** User ids joined by commas; empty for everybody. */
  canAliPayAccountIds: string
}

export const canUseAliPay = (userId: number, { isEnableAliPayAccounts, canAliPayAccountIds }: AliPayRule): boolean =>
  userId !== 0 && isEnableAliPayAccounts && (canAliPayAccountIds === '' || canAliPayAccountIds.split(',').includes(String(userId)))

export const payoutNames: Record<WithdrawType, string> = { 0: '银行卡', 1: '支付宝' }

export const cardKind = ({ bankAccountType }: Pick<StoredUserInfo, 'bankAccountType'>) => (bankAccountType === 'DEBIT' ? '储蓄卡' : '信用卡')

const lowest = 100

/** Money can be taken out from here on. */
export const isEnough = (fen: number) => fen > lowest
export const lowestText = '最低提现金额需1.00元以上'
