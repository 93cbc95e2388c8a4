import { orderApi } from '@/serve/order'
import { numberOf } from './wareCards'

const pageSize = 50

/** Whether cards that lay free in the warehouse are spoken for now: what got no reply has happened then. Nothing while nobody can say. */
export async function haveLeft(ids: readonly number[]): Promise<boolean | undefined> {
  for (let pageNumber = 1; ; pageNumber++) {
    const reply = await orderApi.getWareCardListInfo({ pageNumber, pageSize, status: 0 })
    if (reply?.resultCode !== 200) return undefined
    const cards = reply.data?.WareOrderList ?? []
    if (cards.some((card) => ids.includes(numberOf(card)))) return false
    if (cards.length < pageSize) return true
  }
}
