import { ref } from 'vue'
import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { orderApi, OrderStatus, type PayChannel } from '@/serve/order'
import { walletApi } from '@/serve/wallet'
import { settings } from '@/settings'
import { launchPayment } from '@/services/payment'
import { isIosApp } from '@/utils/device'
import { multiplyDecimal } from '@/utils/money'
import { readText } from '@/utils/query'
import { createSingleFlight, sleep } from '@/utils/timing'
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

  /** The payer's app may report a moment after it let the user go. */
  const readResult = createSingleFlight(async (orderNo: string) => {
    let isAnswered = false
    showLoading('正在查询支付结果...', { mask: true })
    for (let attempt = 0; attempt < 3; attempt++) {
      if (attempt > 0) await sleep(1000)
      const reply = await orderApi.getOrderDetail(orderNo, { hideLoading: true }).catch(() => undefined)
      if (reply?.resultCode !== 200) continue
      isAnswered = true
      if (reply.data.status !== OrderStatus.done) continue
      if (pending === orderNo) pending = ''
      hideLoading()
      result.value = 'paid'
      return
    }
    hideLoading()
    if (isAnswered) result.value = 'unpaid'
    else toast('暂时无法确认支付结果，请稍后查看余额')
  })

  async function send(amount: string, payChannel: PayChannel | undefined) {
    const fault = findAmountFault(amount)
    if (fault || !payChannel) return toast(fault || '充值失败', fault ? {} : { icon: 'error' })
    showLoading('加载中...', { mask: true })
    const reply = await walletApi
      .rechargeSubmit({
        amount: multiplyDecimal(amount, 100),
        payChannel,
        redirectUrl: payChannel === 'AGGPAY' ? settings.payResultPage : '',
        isAuctionMargin,
      })
      .catch(() => undefined)
    hideLoading()
    if (reply && reply.resultCode !== 200) return
    const { buyerPayUrl, orderNo = '', appUserName } = reply?.data ?? {}
    if (!buyerPayUrl) return toast('充值失败', { icon: 'error' })
    pending = orderNo
    skipsShow = isIosApp && payChannel === 'WECHAT'
    const launch = { payChannel, orderNo, resultPage: resultPage(orderNo), flags: { title } }
    const isLaunched = await launchPayment({ payUrl: buyerPayUrl, appUserName }, launch)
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
