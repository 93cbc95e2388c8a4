import { confirm } from '@/platform/dialogs'
import { toQiyu } from '@/services/customerService'

/** Tells the user that an order closed during its payment. The app can't know whether money was charged. */
export async function tellClosed(what = '订单在支付期间已关闭') {
  const content = `${what}。已关闭的订单不会发货，如已扣款将退还给您，未收到退款请联系客服`
  if (await confirm({ title: '订单已关闭', content, confirmText: '联系客服', cancelText: '知道了' })) await toQiyu()
}
