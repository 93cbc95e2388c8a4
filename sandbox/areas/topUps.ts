/*
 * Handles deposit top-ups from order to payment. A submitted top-up is stored unpaid in `topUps`
 * under its order number, which is also part of the payment URL. Posting to that URL marks it paid
 * and credits the deposit, and the order details then report it as done.
 */
import { DeliveryType, orderApi, OrderStatus, SellType, type OrderInfo, type PayChannelList } from '@/serve/order'
import { walletApi } from '@/serve/wallet'
import { requireUser } from '../accounts'
import { answer, fail, state } from '../answer'
import { depositOf } from '../auctions'

// Money that users put into a deposit: ordered here, paid by the payment app that the phone plays, or on the bank's page.

interface TopUp {
  userId: number
  /** Fen. */
  amount: number
  pot: 'auction' | 'offer'
  isPaid: boolean
}

const topUps = state(() => new Map<string, TopUp>())

answer(orderApi.getPayChannelList, (): PayChannelList => ({ payChannel: ['ALIPAY', 'WECHAT', 'AGGPAY'], defaultChann: 'ALIPAY' }))

answer(walletApi.rechargeSubmit, (asked) => {
  const { userId } = requireUser(asked)
  const { amount, isAuctionMargin } = asked.data
  if (!isAuctionMargin) fail(500, '钱包暂不支持充值')
  // The count of earlier top-ups follows the time, so two orders in the same millisecond get
  // different numbers: with three stored, the number ends in 3.
  const orderNo = `${asked.now}${topUps.size}`
  // 2 selects the offer deposit, any other value that got past the check above the auction
  // deposit.
  topUps.set(orderNo, { userId, amount, pot: isAuctionMargin === 2 ? 'offer' : 'auction', isPaid: false })
  return { orderNo, buyerPayUrl: `${asked.origin}/sandbox/pay?order=${orderNo}` }
})

answer({ method: 'POST', path: '/sandbox/pay' }, ({ params }) => {
  const topUp = topUps.get(params.order ?? '') ?? fail(500, '订单不存在')
  // A repeated payment returns here, so the deposit is credited once per order.
  if (topUp.isPaid) return
  topUp.isPaid = true
  depositOf(topUp.userId)[topUp.pot] += topUp.amount
})

answer(orderApi.getOrderDetail, (asked): OrderInfo => {
  const { userId } = requireUser(asked)
  const orderNo = asked.params.orderNo ?? ''
  const topUp = topUps.get(orderNo)
  // Also true for an unknown order, so the answer doesn't reveal whether somebody else has an
  // order with this number.
  if (topUp?.userId !== userId) return fail(500, '订单不存在')
  return {
    orderId: Number(orderNo),
    orderNo,
    status: topUp.isPaid ? OrderStatus.done : OrderStatus.unpaid,
    sellType: SellType.depositTopUp,
    diliveryType: DeliveryType.mail,
    buyerId: userId,
    sellerId: 0,
    buyerPay: topUp.amount,
    sellerPay: 0,
  }
})
