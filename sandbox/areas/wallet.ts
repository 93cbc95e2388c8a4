import { orderApi, OrderStatus, SellType, type PayChannelList } from '@/serve/order'
import { walletApi, type AliPayAccount } from '@/serve/wallet'
import { requireUser } from '../accounts'
import { answer, cutPage, fail, state } from '../answer'
import { openBill } from '../cashier'
import { postCustomMessage } from '../chat'
import { balanceOf, changeBalance, historyOf, usdRate, type Pot } from '../money'
import { createOrder } from '../orders'

// The wallet and the deposits: what is in them, what went in and out, and how they are topped up.

answer(orderApi.getBalance, (asked) => ({ availableBalance: balanceOf(requireUser(asked).userId, 'wallet') }))

answer(walletApi.withdrawHistory, (asked) => {
  const { histType = 0, types } = asked.data
  const pot = (['wallet', 'auction', 'offer'] as const)[histType] ?? 'wallet'
  const entries = historyOf(requireUser(asked).userId, pot)
  return cutPage(types ? entries.filter(({ type }) => types.includes(type)) : entries, asked.data)
})

answer(orderApi.getPayChannelList, (): PayChannelList => ({ payChannel: ['ALIPAY', 'WECHAT', 'AGGPAY', 'wallet'], defaultChann: 'ALIPAY' }))

const pots: Record<number, Pot> = { 1: 'auction', 2: 'offer' }

answer(walletApi.rechargeSubmit, (asked) => {
  const { userId } = requireUser(asked)
  const { amount, isAuctionMargin, payChannel } = asked.data
  if (!Number.isSafeInteger(amount) || amount <= 0) fail(500, '充值金额有误')
  if (payChannel === 'wallet') fail(500, '余额不能用于充值')
  const pot = pots[isAuctionMargin ?? 0] ?? 'wallet'
  const sellType = pot === 'wallet' ? SellType.topUp : SellType.depositTopUp
  const order = createOrder({ sellType, buyerId: userId, sellerId: 0, buyerPay: amount })
  const { orderNo } = order
  const settle = () => {
    order.status = OrderStatus.done
    changeBalance(userId, pot, amount, { type: pot === 'wallet' ? 4 : 14, desc: pot === 'wallet' ? '余额充值' : '保证金充值', orderNo })
    postCustomMessage({ from: 10, to: userId, msgType: 107, data: { amount, sellType }, pushContent: '充值成功' })
  }
  return { orderNo, buyerPayUrl: openBill(asked.origin, orderNo, settle) }
})

answer(walletApi.getExchangeRate, () => ({ usdCnyRate: usdRate }))

/** Where each user's withdrawals go. */
const payoutAccounts = state(() => new Map<number, AliPayAccount[]>())

answer(walletApi.getAccountAliPayInfoList, (asked) => payoutAccounts.get(requireUser(asked).userId) ?? [])
