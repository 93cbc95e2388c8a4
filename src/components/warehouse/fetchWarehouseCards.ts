import { dataOf, type LoadOptions } from '@/serve/operation'
import { orderApi, WareStatus, type WareCard } from '@/serve/order'
import { cardNumber } from './wareCards'

const pageSize = 50

const statusTexts: Record<number, string> = {
  [WareStatus.toAuction]: '待竞价',
  [WareStatus.auctioned]: '正在竞价',
  [WareStatus.inCabinet]: '已在卡柜中',
  [WareStatus.shipping]: '已取出，正在发货',
  [WareStatus.submittedForAuction]: '已提交上拍',
  [WareStatus.unpaid]: '已在另一笔取卡订单中',
}

export const describeStatus = ({ title, status }: Pick<WareCard, 'title' | 'status'>) =>
  `「${title}」${statusTexts[status] ?? '已不在中转仓'}`

/**
 * Loads the current records of cards that were available in the warehouse. Leaves out cards that have been given away. Undefined
 * when a request failed.
 */
export async function fetchWarehouseCards(ids: readonly number[], loadOptions?: LoadOptions): Promise<WareCard[] | undefined> {
  const found = new Map<number, WareCard>()
  let isRepeated = false
  for (let pageNumber = 1; ; pageNumber++) {
    const reply = await orderApi.getWareCardListInfo({ pageNumber, pageSize }, loadOptions)
    const data = dataOf(reply)
    if (!data) return undefined
    const cards = data.WareOrderList ?? []
    // A card that was stored before is listed twice; its newest record comes first.
    for (const card of cards) if (ids.includes(cardNumber(card)) && !found.has(cardNumber(card))) found.set(cardNumber(card), card)
    if (found.size < ids.length && cards.length === pageSize) continue
    // When a card leaves the warehouse meanwhile, others move to a page that was already read: look for missing ones once more.
    if (found.size === ids.length || pageNumber === 1 || isRepeated)
      return [...found.values()].filter(({ status }) => status !== WareStatus.givenAway)
    isRepeated = true
    pageNumber = 0
  }
}
