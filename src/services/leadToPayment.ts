import { confirm } from '@/platform/dialogs'
import { appMoves, type Page } from '@/platform/pages'

/** Payment pages, with the title of the dialog that leads there. */
const dialogTitles = {
  '/pages/order/creatOrder/index': '交易已达成',
  '/pages/my/transferCardCabinet/getTransferCard': '取卡待支付运费',
} as const

interface PaymentTarget {
  by?: 'open' | 'replace'
  to?: keyof typeof dialogTitles
}

/** Opens the payment page of a new order. If the user has left `page` meanwhile, a dialog offers it instead. */
export async function leadToPayment(
  page: Pick<Page, 'open' | 'replace' | 'onTop'>,
  orderNo: string,
  { by = 'open', to = '/pages/order/creatOrder/index' }: PaymentTarget = {},
): Promise<void> {
  if (page.onTop.value) return void (await page[by](to, { orderNo }))
  const question = { title: dialogTitles[to], content: `订单 ${orderNo} 已生成，请及时支付`, confirmText: '去支付', cancelText: '稍后支付' }
  if (await confirm(question)) await appMoves.open(to, { orderNo })
}
