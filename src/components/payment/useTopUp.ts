import { ref } from 'vue'
import { askOrder } from '@/components/order/askOrder'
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
  /** 1 the deposit for auctions, 2 that for offers; absent: the wallet. */
  isAuctionMargin?: 1 | 2
  /** Where a payer's app leads back to. */
  resultPage: (orderNo: string) => string
}

/** Nobody can have paid at an address that didn't arrive; the wallet needs none. */
const tellLost = (payChannel: PayChannel) =>
  toast(payChannel === 'wallet' ? '网络异常，钱包可能已支付，请先核对明细' : '网络异常，尚未付款', { duration: 3000 })

/** Puts money into the wallet or a deposit: paid outside the app, and looked up when the page shows again. */
export function useTopUp({ isAuctionMargin, resultPage }: TopUpOptions) {
  const { query, keep, open } = usePage()
  const result = ref<'paid' | 'unpaid'>()

  const payment = usePaymentCheck({
    async isPaid(orderNo) {
      const order = await askOrder(orderNo)
      return order && order.status === OrderStatus.done
    },
    paid: () => (result.value = 'paid'),
    unpaid: () => (result.value = 'unpaid'),
  })

  /** No list has top-ups that wait for their payment: whether the last one arrived, only the user can find out. */
  async function mayRepeat() {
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
    // The last one may have come in after all.
    if (!(await payment.isOpen())) return
    if (query.isUnheard && !(await mayRepeat())) return
    showLoading('加载中...', { mask: true })
    const reply = await walletApi.rechargeSubmit({
      amount: toFen(amount),
      payChannel,
      redirectUrl: payChannel === 'AGGPAY' ? settings.payResultPage : '',
      isAuctionMargin,
    })
    hideLoading()
    const isUnheard = isUnanswered(reply) || undefined
    // Also when the page is loaded anew.
    keep({ isUnheard })
    if (isUnheard) return tellLost(payChannel)
    // The backend has said why not.
    if (reply?.message && reply.resultCode !== 200) return
    const { buyerPayUrl, orderNo = '', appUserName } = reply?.data ?? {}
    if (!buyerPayUrl) return toast('充值失败', { icon: 'error' })
    await payment.handOver(orderNo, { payUrl: buyerPayUrl, appUserName }, { payChannel, resultPage: resultPage(orderNo) })
  }

  // From a bank's cashier, which took the app's place.
  const paidOrder = readText(query.payOrderNo)
  if (paidOrder) void payment.read(paidOrder)

  return { result, submit: createSingleFlight(send) }
}
