import { haveLeft } from '@/components/warehouse/haveLeft'
import { numberOf } from '@/components/warehouse/wareCards'
import { orderApi } from '@/serve/order'

/** What became of cards whose take-out got no reply: whether they are on their way, and the order that waits for their fee. Nothing while nobody can say. */
export async function findTakeOut(ids: readonly number[]): Promise<{ isTaken: boolean; order?: string } | undefined> {
  const isTaken = await haveLeft(ids)
  if (!isTaken) return isTaken === undefined ? undefined : { isTaken }
  const reply = await orderApi.getWareCardListInfo({ pageNumber: 1, pageSize: 50, status: 7 })
  if (reply?.resultCode !== 200) return undefined
  const unpaid = reply.data?.WareOrderList?.find((card) => ids.includes(numberOf(card)))
  return { isTaken, ...(unpaid?.toOrderNo && { order: String(unpaid.toOrderNo) }) }
}
