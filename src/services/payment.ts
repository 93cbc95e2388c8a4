import { toast } from '@/platform/dialogs'
import { openInPlace } from '@/platform/openInPlace'
import { openMiniProgram, openOutside } from '@/platform/outside'
import { hasApp } from '@/platform/phone'
import type { PayChannel, PayLaunchInfo } from '@/serve/order'
import { settings } from '@/settings'

export interface PaymentLaunch {
  payChannel: PayChannel
  /** Page with its query that the payer's app leads back to, such as "/pages/order/orderDetail?orderNo=12". */
  resultPage: string
}

/**
 * Hands a payment to whoever takes it, outside the app. True when that opened: it says nothing about the money, which
 * the paying page asks the backend about when it shows again. A bank's cashier takes the app's place, and leads back to it.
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
