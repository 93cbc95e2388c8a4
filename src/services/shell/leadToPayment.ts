import { confirm } from '@/platform/dialogs'
import { appMoves, type Page } from '@/platform/pages'

/** Pages that take money, and what is said of their orders to whoever has gone on. */
const made = {
  '/pages/order/creatOrder/index': '交易已达成',
  '/pages/my/transferCardCabinet/getTransferCard': '取卡待支付运费',
} as const

interface Way {
  by?: 'open' | 'replace'
  to?: keyof typeof made
}

/** An order that the user has agreed to waits for their money. Whoever has gone on before it was made is told, wherever they are. */
export async function leadToPayment(
  page: Pick<Page, 'open' | 'replace' | 'onTop'>,
  orderNo: string,
  { by = 'open', to = '/pages/order/creatOrder/index' }: Way = {},
): Promise<void> {
  if (page.onTop.value) return void (await page[by](to, { orderNo }))
  const question = { title: made[to], content: `订单 ${orderNo} 已生成，请及时支付`, confirmText: '去支付', cancelText: '稍后支付' }
  if (await confirm(question)) await appMoves.open(to, { orderNo })
}
