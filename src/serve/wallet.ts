import { fillNumbers } from './fillNumbers'
import { get, post, type CallOptions } from './operation'
import type { PayChannel } from './order'
import type { SmsCodeType } from './records/signIn'

export interface BankCardInfo {
  /** "DEBIT" for a savings card; any other value means a credit card. */
  bankCardType: string
  bankName: string
  bankCode: string
}

export interface BankAccountRequest {
  smsCode: string
  receiverAccountName: string
  receiverAccountNo: string
  /** From `BankCardInfo` or empty, like the next two fields. */
  receiverBankCode: string
  receiverBankName: string
  bankAccountType: string
}

export interface AliPayAccount {
  /** A phone number or an e-mail address. */
  aliPayLogonId: string
  /** The holder's verified name. */
  name: string
}

export interface AliPayAccountRequest {
  smsCode: string
  aliPayLogonId: string
  realName: string
  /** Unbinds the account instead of binding it. */
  isDel: boolean
}

export interface WithdrawRequest {
  /** Whole fen. */
  amount: number
  smsCode: string
  /** True: to the Alipay account. Absent: to the bound bank card. */
  isAliPay?: boolean
}

export interface BillHistoryQuery {
  pageNumber: number
  /** Same as `pageNumber`. */
  page?: number
  pageSize: number
  /** Values of `BillRecord.type`; absent for all. */
  types?: number[]
  /** Only for deposits: 1 for auctions, 2 for offers. */
  histType?: number
}

/** One entry of the account's history. Amounts in fen; changes have a sign. */
export interface BillRecord {
  /**
   * 1 withdrawal, 3 order paid, 4 top-up, 5 refund, 12 deposit reserved for an auction, 13 deposit released,
   * 14 and 15 other changes of the deposit, 16 deposit withdrawn, 18, 19 and 31 entries of an auction or a shop.
   */
  type: number
  /** May contain an auction's id in ( ), or why a withdrawal was refused in [ ]. */
  desc?: string
  /** The card's title. */
  title?: string
  /** Object keys, comma-separated. */
  img?: string
  orderNo?: string | number
  /** A text to show unchanged. */
  date?: string
  addBalance?: number
  /** The balance after the entry. */
  after?: number
  /** Change of the amount reserved for withdrawals. */
  addFrozeWithdraw?: number
  AddAuctionMarginBalance?: number
  /** Change of the deposit held for auctions. */
  AddAuctionMarginInUse?: number
  auctionMarginAfter?: number
  /** The bank card of a withdrawal. */
  accountNo?: string
  bankName?: string
}

export interface RechargeRequest {
  /** Whole fen. */
  amount: number
  payChannel: PayChannel
  /** Where the web cashier of "AGGPAY" returns to; empty for other channels. */
  redirectUrl: string
  /** 1 tops up the deposit for auctions, 2 the deposit for offers. Absent: the wallet. */
  isAuctionMargin?: 1 | 2
}

export interface RechargeResult {
  orderNo?: string
  /** URL where the user pays the top-up. */
  buyerPayUrl?: string
  /** The WeChat mini program where the user pays. */
  appUserName?: string
}

export const walletApi = {
  /** Sends a code to the signed-in user's phone. Never shows the loading indicator, unlike `getLogonSmsCode` of `userApi`. */
  getSmsCode: post<{ codeType: SmsCodeType }>('/api/v2/logonSmsCode', { hideLoading: true }),

  // Accounts for withdrawals
  getcardbin: post<{ bankCardNo: string }, BankCardInfo>('/api/v2/getcardbin', { hideLoading: true }),
  setAccountBankInfo: post<BankAccountRequest>('/api/v2/order/setAccountBankInfo'),
  setAccountAliPayInfo: post<AliPayAccountRequest>('/api/v2/order/setAccountAliPayInfo', { hideLoading: true }),
  getAccountAliPayInfoList: post<Record<string, never> | undefined, AliPayAccount[]>('/api/v2/order/accountAliPayInfoList'),

  // Withdrawals from the balance, the deposit for auctions and the deposit for offers
  withdraw: post<WithdrawRequest>('/api/v2/order/withdraw'),
  marginWithdraw: post<WithdrawRequest>('/api/v2/order/withdrawAuctionMargin'),
  quoteMarginWithdraw: post<WithdrawRequest>('/api/v2/order/withdrawOfferMargin'),

  withdrawHistory: post<BillHistoryQuery, BillRecord[]>('/api/v2/order/withdrawHistory', {
    complete: fillNumbers(
      'type',
      'addBalance',
      'after',
      'addFrozeWithdraw',
      'AddAuctionMarginBalance',
      'AddAuctionMarginInUse',
      'auctionMarginAfter',
    ),
  }),
  rechargeSubmit: post<RechargeRequest, RechargeResult>('/api/v2/order/rechargeSubmit', { hideLoading: true, showMask: true }),
  /** `usdCnyRate`: yuan for one US dollar. */
  getExchangeRate: get<CallOptions | undefined, { usdCnyRate?: number }, void>('/api/v2/systemConfig/getUsdCnyFee', {
    from: (options) => ({ ...options }),
  }),
}
