import { confirm } from '@/platform/dialogs'
import { appMoves, type Page } from '@/platform/pages'

/** An order that the user has agreed to waits for their money. Whoever has gone on before it was made is told, wherever they are. */
export async function leadToPayment(page: Pick<Page, 'open' | 'replace' | 'onTop'>, orderNo: string, by: 'open' | 'replace' = 'open'): Promise<void> {
  const order = ['/pages/order/creatOrder/index', { orderNo }] as const
  if (page.onTop.value) return void (await page[by](...order))
  const question = { title: '交易已达成', content: `订单 ${orderNo} 已生成，请及时支付`, confirmText: '去支付', cancelText: '稍后支付' }
  if (await confirm(question)) await appMoves.open(...order)
}
