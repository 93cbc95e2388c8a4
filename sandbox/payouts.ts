/*
 * Holds the bank card and Alipay accounts that users can withdraw to, and recognises a bank from a
 * card number.
 */
import type { AliPayAccount, BankCardInfo } from '@/serve/wallet'
import { collector } from './accounts'
import { state, getOrCreate } from './answer'

// Bank cards and Alipay accounts for withdrawals.

type BankCard = BankCardInfo & { accountNo: string }

/** Banks by the first four digits of a card number. */
const banks: Record<string, Omit<BankCardInfo, 'bankCardType'>> = {
  6217: { bankName: '中国建设银行', bankCode: '01050000' },
  6225: { bankName: '招商银行', bankCode: '03080000' },
  6228: { bankName: '中国农业银行', bankCode: '01030000' },
  6222: { bankName: '中国工商银行', bankCode: '01020000' },
}

/**
 * A number starting with 6225 yields 招商银行; an unlisted prefix yields undefined. The result is a
 * copy, so callers can change it without altering the table.
 */
export function findBank(cardNo: string): BankCardInfo | undefined {
  const bank = banks[cardNo.slice(0, 4)]
  return bank && { ...bank, bankCardType: 'DEBIT' }
}

/**
 * One card per user, so setting another replaces it, whereas Alipay accounts are kept as a list.
 */
export const bankCards = state(
  () =>
    new Map<number, BankCard>([
      [collector, { accountNo: '6228480402564890018', bankName: '中国农业银行', bankCode: '01030000', bankCardType: 'DEBIT' }],
    ]),
)

const aliPay = state(() => new Map<number, AliPayAccount[]>([[collector, [{ aliPayLogonId: '13800000001', name: '林远' }]]]))

export const aliPayAccountsOf = (userId: number) => getOrCreate(aliPay, userId, () => [])
