import { ref } from 'vue'
import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { orderApi, OrderStatus, type PayChannel } from '@/serve/order'
import { walletApi } from '@/serve/wallet'
import { settings } from '@/settings'
import { findOut } from '@/services/outcome'
import { launchPayment } from '@/services/payment'
import { isIosApp } from '@/utils/device'
import { multiplyDecimal } from '@/utils/money'
import { readText } from '@/utils/query'
import { createSingleFlight } from '@/utils/timing'
import { findAmountFault } from './topUpAmount'

interface TopUpOptions {
  /** 1 the deposit for auctions, 2 that for offers; absent: the wallet. */
  isAuctionMargin?: 1 | 2
  /** Shown above the web cashier. */
  title: string
  /** Where a payer's app leads back to. */
  resultPage: (orderNo: string) => string
}

/** Puts money into the wallet or a deposit: paid outside the app, and looked up when the page shows again. */
export function useTopUp({ isAuctionMargin, title, resultPage }: TopUpOptions) {
  const page = usePage()
  const result = ref<'paid' | 'unpaid'>()
  let pending = ''
  let skipsShow = false

  async function isPaid(orderNo: string) {
    const reply = await orderApi.getOrderDetail(orderNo, { hideLoading: true })
    return reply?.resultCode === 200 && reply.data ? reply.data.status === OrderStatus.done : undefined
  }

  /** The payer's app may report a moment after it let the user go. */
  const readResult = createSingleFlight(async (orderNo: string) => {
    const found = await findOut('支付', () => isPaid(orderNo))
    if (found && pending === orderNo) pending = ''
    if (found !== undefined) result.value = found ? 'paid' : 'unpaid'
  })

  async function send(amount: string, payChannel: PayChannel | undefined) {
    if (readResult.busy) return
    const fault = findAmountFault(amount)
    if (fault || !payChannel) return toast(fault || '充值失败', fault ? {} : { icon: 'error' })
    showLoading('加载中...', { mask: true })
    const reply = await walletApi.rechargeSubmit({
      amount: multiplyDecimal(amount, 100),
      payChannel,
      redirectUrl: payChannel === 'AGGPAY' ? settings.payResultPage : '',
      isAuctionMargin,
    })
    hideLoading()
    // The backend has said why not.
    if (reply?.message && reply.resultCode !== 200) return
    const { buyerPayUrl, orderNo = '', appUserName } = reply?.data ?? {}
    if (!buyerPayUrl) return toast('充值失败', { icon: 'error' })
    pending = orderNo
    skipsShow = isIosApp && payChannel === 'WECHAT'
    const launch = { payChannel, orderNo, resultPage: resultPage(orderNo), flags: { title } }
    const isLaunched = await launchPayment(page, { payUrl: buyerPayUrl, appUserName }, launch)
    if (!isLaunched) pending = ''
  }

  page.onShow(() => {
    if (skipsShow) skipsShow = false
    else if (pending) void readResult(pending)
  })

  // From the web cashier, which took this page's place.
  const paidOrder = readText(page.query.payOrderNo)
  if (paidOrder) void readResult(paidOrder)

  return { result, submit: createSingleFlight(send) }
}
