/*
 * Answers the requests about balances, top-ups, payout accounts and withdrawals. Each user has
 * three pots, `wallet`, `auction` and `offer`, and money moves in or out of them through
 * `changeBalance` with an entry for the history. A top-up creates an order and a bill, and credits
 * the pot when the bill is settled. A withdrawal takes the amount off at once, and the `review
 * withdrawal` action later confirms it or gives it back.
 */
import { orderApi, OrderStatus, SellType, type PayChannelList } from '@/serve/order'
import { walletApi, type WithdrawRequest } from '@/serve/wallet'
import { MessageCode } from '@/utils/cardData'
import { requireUser, smsCode as sentCode } from '../accounts'
import { act, answer, cutPage, fail, type ApiRequest } from '../answer'
import { openBill } from '../cashier'
import { postCustomMessage } from '../chat'
import { notWithdrawable, lockedCommission } from '../commission'
import { balanceOf, changeBalance, historyOf, usdRate, type BalanceKind } from '../money'
import { createOrder } from '../orders'
import { aliPayAccountsOf, bankCards, findBank } from '../payouts'

// The wallet and the deposits: balances, history, top-ups and withdrawals.

answer(orderApi.getBalance, (request) => {
  const { userId } = requireUser(request)
  const availableBalance = balanceOf(userId, 'wallet')
  const lockAgentBalance = lockedCommission.get(userId)
  // Only users with an entry in `lockedCommission` get the two extra fields, even if the entry is
  // 0. The withdrawable part stops at 0 when the balance is smaller than `notWithdrawable`.
  return lockAgentBalance === undefined
    ? { availableBalance }
    : { availableBalance, subTotalAvailableBalance: Math.max(0, availableBalance - notWithdrawable), lockAgentBalance }
})

answer(walletApi.withdrawHistory, (request) => {
  const { histType = 0, types } = request.data
  // `histType` is an index into this list: 0 is the wallet, 1 the auction deposit, 2 the offer
  // deposit. Any other number falls back to the wallet.
  const pot = (['wallet', 'auction', 'offer'] as const)[histType] ?? 'wallet'
  const entries = historyOf(requireUser(request).userId, pot)
  return cutPage(types ? entries.filter(({ type }) => types.includes(type)) : entries, request.data)
})

answer(orderApi.getPayChannelList, (): PayChannelList => ({ payChannel: ['ALIPAY', 'WECHAT', 'AGGPAY', 'wallet'], defaultChann: 'ALIPAY' }))

const pots: Record<number, BalanceKind> = { 1: 'auction', 2: 'offer' }

answer(walletApi.rechargeSubmit, (request) => {
  const { userId } = requireUser(request)
  const { amount, isAuctionMargin, payChannel, redirectUrl } = request.data
  // Refuses fractions, NaN, zero and negative amounts, which would otherwise reach the balance.
  if (!Number.isSafeInteger(amount) || amount <= 0) fail(500, '充值金额有误')
  if (payChannel === 'wallet') fail(500, '余额不能用于充值')
  // A missing or unlisted `isAuctionMargin` means the wallet.
  const pot = pots[isAuctionMargin ?? 0] ?? 'wallet'
  const sellType = pot === 'wallet' ? SellType.topUp : SellType.depositTopUp
  const order = createOrder({ sellType, buyerId: userId, sellerId: 0, buyerPay: amount })
  const { orderNo } = order
  // Handed to `openBill` instead of being called here, so submitting a top-up alone leaves the
  // order and the balance as they are.
  const settle = () => {
    order.status = OrderStatus.done
    changeBalance(userId, pot, amount, { type: pot === 'wallet' ? 4 : 14, desc: pot === 'wallet' ? '余额充值' : '保证金充值', orderNo })
    postCustomMessage({ from: 10, to: userId, msgType: MessageCode.topUp, data: { amount, sellType }, pushContent: '充值成功' })
  }
  return { orderNo, buyerPayUrl: openBill(request.origin, orderNo, settle, redirectUrl) }
})

answer(walletApi.getExchangeRate, () => ({ usdCnyRate: usdRate }))

// Withdrawals

answer(walletApi.getAccountAliPayInfoList, (request) => aliPayAccountsOf(requireUser(request).userId))
answer(walletApi.getcardbin, ({ data }) => findBank(data.bankCardNo) ?? fail(500, '无法识别这张银行卡'))

function checkCode({ smsCode }: { smsCode: string }) {
  if (smsCode !== sentCode) fail(500, '验证码错误')
}

answer(walletApi.setAccountBankInfo, (request) => {
  const { userId } = requireUser(request)
  checkCode(request.data)
  const {
    receiverAccountNo: accountNo,
    receiverBankName: bankName,
    receiverBankCode: bankCode,
    bankAccountType: bankCardType,
  } = request.data
  const bank = findBank(accountNo)
  // A number that `findBank` doesn't recognize skips this comparison and is stored with the bank
  // that the user gave.
  if (bank && bank.bankCode !== bankCode) fail(500, '银行卡号与开户行不符')
  bankCards.set(userId, { accountNo, bankName, bankCode, bankCardType })
})

answer(walletApi.setAccountAliPayInfo, (request) => {
  const { userId } = requireUser(request)
  checkCode(request.data)
  const { aliPayLogonId, realName: name, isDel } = request.data
  // The edits below work on this array itself and nothing is written back, so `aliPayAccountsOf`
  // has to return the stored list, not a copy.
  const accounts = aliPayAccountsOf(userId)
  const known = accounts.findIndex((account) => account.aliPayLogonId === aliPayLogonId)
  if (isDel && known < 0) fail(500, '支付宝账户不存在')
  // Removing the known entry first serves deletion and update alike: an update then goes to the
  // front under its new name, without a duplicate.
  if (known >= 0) accounts.splice(known, 1)
  if (!isDel) accounts.unshift({ aliPayLogonId, name })
})

/**
 * History entry types of a withdrawal. `withdraw` writes them and the review action searches by
 * them, so both must use this table. The deposits can share 16 because the history is read per
 * pot.
 */
const withdrawn: Record<BalanceKind, number> = { wallet: 1, auction: 16, offer: 16 }

function withdraw(request: ApiRequest<WithdrawRequest>, pot: BalanceKind) {
  const { userId } = requireUser(request)
  checkCode(request.data)
  const { amount, isAliPay } = request.data
  // 100 itself is refused, so 101 is the smallest amount that passes.
  if (!Number.isSafeInteger(amount) || amount <= 100) fail(500, '提现金额有误')
  const card = bankCards.get(userId)
  // Only the payout method asked for counts: a bank card doesn't help an Alipay withdrawal, nor
  // the reverse.
  if (isAliPay ? aliPayAccountsOf(userId).length === 0 : !card) fail(500, '请先绑定收款账户')
  const to = isAliPay ? {} : { accountNo: card?.accountNo, bankName: card?.bankName }
  // Withdrawing 5000 changes the balance by -5000 and records 5000 in `addFrozeWithdraw`, which
  // the review reads back as the amount.
  changeBalance(userId, pot, -amount, { type: withdrawn[pot], desc: '提现', addFrozeWithdraw: amount, ...to })
}

answer(walletApi.withdraw, (request) => withdraw(request, 'wallet'))
answer(walletApi.marginWithdraw, (request) => withdraw(request, 'auction'))
answer(walletApi.quoteMarginWithdraw, (request) => withdraw(request, 'offer'))

/** The platform pays out the latest withdrawal, or refunds it with a `reason`. */
act<{ pot?: BalanceKind; reason?: string }>('review withdrawal', ({ userId, data: { pot = 'wallet', reason } }) => {
  const entry = historyOf(userId, pot).find(({ type }) => type === withdrawn[pot]) ?? fail(500, '没有提现记录')
  const { type, accountNo, bankName, addFrozeWithdraw: amount = 0 } = entry
  const outcome = reason ? { desc: `提现失败[${reason}]`, addFrozeWithdraw: -amount } : { desc: '提现', addFrozeWithdraw: amount }
  // A confirmed withdrawal changes the balance by 0, as `withdraw` has already taken the money. A
  // refused one of 5000 adds 5000 and records -5000 as `addFrozeWithdraw`.
  changeBalance(userId, pot, reason ? amount : 0, { type, accountNo, bankName, ...outcome })
})
