import { toast } from '@/platform/dialogs'
import { openMiniProgram, openOutside } from '@/platform/outside'
import { fullPathOf, parseTarget, type Moves } from '@/platform/pages'
import { hasApp } from '@/platform/phone'
import type { PayChannel, PayLaunchInfo } from '@/serve/order'
import { settings } from '@/settings'

export interface PaymentLaunch {
  payChannel: PayChannel
  orderNo: string
  /** Page with its query that the payer's app leads back to, such as "/pages/order/orderDetail?orderNo=12". */
  resultPage: string
  /** What the web cashier hands back to the paying page, such as `isOrderList`. */
  flags?: Record<string, string>
}

/** Without what the web cashier added when it led back here before: it would report that payment again instead of this one. */
function pathBack(page: Moves): string {
  const { path, query } = parseTarget(page.fullPath())
  const { payOrderNo: _earlier, isBack: _way, ...own } = query
  return fullPathOf(path, own)
}

/**
 * Hands a payment to whoever takes it, outside the app. True when that opened: it says nothing about the money, which
 * the paying page asks the backend about when it shows again. The web cashier takes the paying page's place and leads back to it.
 */
export async function launchPayment(page: Moves, { payUrl, appUserName }: PayLaunchInfo, { payChannel, orderNo, resultPage, flags }: PaymentLaunch): Promise<boolean> {
  if (!payUrl) return false
  if (payChannel === 'AGGPAY') {
    await page.replace('/pages/pay/payWeb', { url: payUrl, title: '支付', orderNo, backUrl: pathBack(page), ...flags })
    return true
  }
  if (payChannel === 'WECHAT') {
    if (hasApp('weixin')) return openMiniProgram({ id: appUserName || settings.payMiniProgram, path: payUrl })
    toast('未安装微信', { icon: 'error' })
    return false
  }
  const isOpen = openOutside(`${payUrl}&thirdPartSchema=tessaro://path=${resultPage}`)
  if (!isOpen) toast('无法打开支付页面', { icon: 'error' })
  return isOpen
}
