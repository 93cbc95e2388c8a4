import { ref } from 'vue'
import { fetchOrder } from '@/components/order/fetchOrder'
import { chooseAction, hideLoading, showLoading, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { isUnanswered } from '@/serve/operation'
import { OrderStatus, type PayChannel } from '@/serve/order'
import { walletApi } from '@/serve/wallet'
import { settings } from '@/settings'
import { toFen } from '@/utils/money'
import { readText } from '@/utils/query'
import { createSingleFlight } from '@/utils/timing'
import { findAmountFault } from './topUpAmount'
import { usePaymentCheck } from './usePaymentCheck'

interface TopUpOptions {
  /** 1 the deposit for auctions, 2 the deposit for offers, undefined the wallet. */
  isAuctionMargin?: 1 | 2
  /** The route that the payment app opens afterwards. */
  resultPage: (orderNo: string) => string
}

/** Without a response there is no payment page, so only the wallet can have been charged. */
const showNoResponse = (payChannel: PayChannel) =>
  toast(payChannel === 'wallet' ? '网络异常，钱包可能已支付，请先核对明细' : '网络异常，尚未付款', { duration: 3000 })

/** Tops up the wallet or a deposit. The user pays outside the app; the result is checked when the page is shown again. */
export function useTopUp({ isAuctionMargin, resultPage }: TopUpOptions) {
  const { query, keep, open } = usePage()
  const result = ref<'paid' | 'unpaid'>()

  const payment = usePaymentCheck({
    async isPaid(orderNo) {
      const order = await fetchOrder(orderNo)
      return order && order.status === OrderStatus.done
    },
    paid: () => (result.value = 'paid'),
    unpaid: () => (result.value = 'unpaid'),
  })

  /** Asks the user before repeating a top-up without a response: the app can't look up its result. */
  async function confirmRepeat() {
    const choice = await chooseAction(['核对明细', '仍要充值'], { title: '上次充值没有收到回复' })
    if (choice === 0)
      void (isAuctionMargin
        ? open('/pages/my/margin/marginBill/index', { isQuote: isAuctionMargin === 2 ? 1 : 0 })
        : open('/pages/my/wallet/walletBill/index'))
    return choice === 1
  }

  async function send(amount: string, payChannel: PayChannel | undefined) {
    if (payment.busy) return
    const fault = findAmountFault(amount)
    if (fault || !payChannel) return toast(fault || '充值失败', fault ? {} : { icon: 'error' })
    // The last payment may have arrived late.
    if (!(await payment.isOpen())) return
    if (query.isUnheard && !(await confirmRepeat())) return
    showLoading('加载中...', { mask: true })
    const reply = await walletApi.rechargeSubmit({
      amount: toFen(amount),
      payChannel,
      redirectUrl: payChannel === 'AGGPAY' ? settings.payResultPage : '',
      isAuctionMargin,
    })
    hideLoading()
    const isUnheard = isUnanswered(reply) || undefined
    // Survives a reload of the page.
    keep({ isUnheard })
    if (isUnheard) return showNoResponse(payChannel)
    // The request client has shown the message.
    if (reply?.message && reply.resultCode !== 200) return
    const { buyerPayUrl, orderNo = '', appUserName } = reply?.data ?? {}
    if (!buyerPayUrl) return toast('充值失败', { icon: 'error' })
    await payment.openPayment(orderNo, { payUrl: buyerPayUrl, appUserName }, { payChannel, resultPage: resultPage(orderNo) })
  }

  // Back from a bank's payment page, which had replaced the app.
  const paidOrder = readText(query.payOrderNo)
  if (paidOrder) void payment.checkOrder(paidOrder)

  return { result, submit: createSingleFlight(send) }
}
