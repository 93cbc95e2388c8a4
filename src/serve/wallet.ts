import { get, post, type CallOptions } from './operation'
import type { PayChannel } from './order'
import type { SmsCodeType } from './records/signIn'

export interface BankCardInfo {
  /** "DEBIT" a savings card, anything else a credit card. */
  bankCardType: string
  bankName: string
  bankCode: string
}

export interface BankAccountRequest {
  smsCode: string
  receiverAccountName: string
  receiverAccountNo: string
  /** This and the next two are those of `BankCardInfo`, or empty. */
  receiverBankCode: string
  receiverBankName: string
  bankAccountType: string
}

export interface AliPayAccount {
  /** A phone number or an e-mail address. */
  aliPayLogonId: string
  /** The holder, as verified. */
  name: string
}

export interface AliPayAccountRequest {
  smsCode: string
  aliPayLogonId: string
  realName: string
  /** Takes the account away instead of binding it. */
  isDel: boolean
}

export interface WithdrawRequest {
  /** Whole fen. */
  amount: number
  smsCode: string
  /** To the Alipay account; absent: to the bound bank card. */
  isAliPay?: boolean
}

export interface BillHistoryQuery {
  pageNumber: number
  /** The same number again. */
  page?: number
  pageSize: number
  /** Values of `BillRecord.type`; absent for all. */
  types?: number[]
  /** For a deposit: 1 that for auctions, 2 that for offers. */
  histType?: number
}

/** One entry of the account's history. Amounts in fen, changes with their sign. */
export interface BillRecord {
  /**
   * 1 withdrawal, 3 order paid, 4 top-up, 5 refund, 12 deposit taken for an auction, 13 deposit released,
   * 14 and 15 other entries of the deposit, 16 deposit withdrawn, 18, 19 and 31 an auction or a shop.
   */
  type: number
  /** Holds the auction's id in ( ), the reason of a refused withdrawal in [ ]. */
  desc?: string
  /** The card's title. */
  title?: string
  /** Object keys, joined by commas. */
  img?: string
  orderNo?: string | number
  /** Shown as sent. */
  date?: string
  addBalance?: number
  /** The balance after the entry. */
  after?: number
  /** Change of what is held back for a withdrawal. */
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
  /** Where the web cashier of "AGGPAY" leads back to; empty for other channels. */
  redirectUrl: string
  /** 1 the deposit for auctions, 2 that for offers; absent: the wallet. */
  isAuctionMargin?: 1 | 2
}

export interface RechargeResult {
  orderNo?: string
  /** Where the top-up is paid. */
  buyerPayUrl?: string
  /** The WeChat mini program in which it is paid. */
  appUserName?: string
}

export const walletApi = {
  /** Sends a code to the signed-in user's phone. Never shows the loading indicator, unlike `getLogonSmsCode` of `userApi`. */
  getSmsCode: post<{ codeType: SmsCodeType }>('/api/v2/logonSmsCode', { hideLoading: true }),

  // Where money is paid out to
  getcardbin: post<{ bankCardNo: string }, BankCardInfo>('/api/v2/getcardbin', { hideLoading: true }),
  setAccountBankInfo: post<BankAccountRequest>('/api/v2/order/setAccountBankInfo'),
  setAccountAliPayInfo: post<AliPayAccountRequest>('/api/v2/order/setAccountAliPayInfo', { hideLoading: true }),
  getAccountAliPayInfoList: post<Record<string, never> | undefined, AliPayAccount[]>('/api/v2/order/accountAliPayInfoList'),

  // From the balance, the deposit for auctions and the deposit for offers
  withdraw: post<WithdrawRequest>('/api/v2/order/withdraw'),
  marginWithdraw: post<WithdrawRequest>('/api/v2/order/withdrawAuctionMargin'),
  quoteMarginWithdraw: post<WithdrawRequest>('/api/v2/order/withdrawOfferMargin'),

  withdrawHistory: post<BillHistoryQuery, BillRecord[]>('/api/v2/order/withdrawHistory'),
  rechargeSubmit: post<RechargeRequest, RechargeResult>('/api/v2/order/rechargeSubmit', { hideLoading: true, showMask: true }),
  /** Yuan for one US dollar. */
  getExchangeRate: get<CallOptions | undefined, { usdCnyRate?: number }, void>('/api/v2/systemConfig/getUsdCnyFee', {
    from: (options) => ({ ...options }),
  }),
}
