import { toast } from '@/platform/dialogs'
import { openInPlace } from '@/platform/openInPlace'
import { openMiniProgram, openOutside } from '@/platform/outside'
import { hasApp } from '@/platform/phone'
import type { PayChannel, PayLaunchInfo } from '@/serve/order'
import { settings } from '@/settings'

export interface PaymentLaunch {
  payChannel: PayChannel
  /** The page to which the payment app returns, such as "/pages/order/orderDetail?orderNo=12". */
  resultPage: string
}

/**
 * Opens the payment in another app or on a bank's page, which replaces this app and returns to it. Returns true when the app or page
 * has opened. This doesn't mean that the user has paid: the payment page must ask the backend when it is shown again.
 */
export async function launchPayment({ payUrl, appUserName }: PayLaunchInfo, { payChannel, resultPage }: PaymentLaunch): Promise<boolean> {
  if (!payUrl) return false
  if (payChannel === 'WECHAT') {
    if (hasApp('weixin')) return openMiniProgram({ id: appUserName || settings.payMiniProgram, path: payUrl })
    toast('未安装微信', { icon: 'error' })
    return false
  }
  const isOpen = payChannel === 'AGGPAY' ? await openInPlace(payUrl) : openOutside(`${payUrl}&thirdPartSchema=tessaro://path=${resultPage}`)
  if (!isOpen) toast('无法打开支付页面', { icon: 'error' })
  return isOpen
}
