import { fetchOrder } from '@/components/order/fetchOrder'
import { readAddress, readOrderData } from '@/components/order/readOrder'
import { fetchWarehouseCards, describeStatus } from '@/components/warehouse/fetchWarehouseCards'
import type { WareTakeOutRequest } from '@/serve/order'
import { WareStatus } from '@/serve/records/warehouse'
import type { Outcome } from '@/services/outcome'

const { stored, unpaid, shipping } = WareStatus

interface TakenOut {
  /** The order that waits for their fee. */
  unpaid: string
}

/** What became of cards whose take-out got no reply: the account's other phone may have sent them elsewhere, or given them away. Nothing while nobody can say. */
export async function findTakeOut({
  authenticNumber: ids,
  addressID,
  transSportType,
}: WareTakeOutRequest): Promise<TakenOut | Outcome | undefined> {
  const stays = await fetchWarehouseCards(ids)
  if (!stays) return undefined
  const elsewhere = stays.find(({ status }) => status !== stored && status !== unpaid && status !== shipping)
  if (elsewhere) return describeStatus(elsewhere)
  if (stays.length < ids.length) return '卡片已不在中转仓'
  const taken = stays.find(({ status }) => status !== stored)
  if (!taken) return false
  // Sent for nothing, they may name no order.
  if (!taken.toOrderNo) return taken.status === shipping
  const order = await fetchOrder(String(taken.toOrderNo))
  if (!order) return undefined
  const { transportType = 0, buyerAddressJson } = readOrderData(order)
  const isSame = transportType === transSportType && (readAddress(buyerAddressJson)?.addressId ?? addressID) === addressID
  if (!isSame || stays.some(({ toOrderNo }) => toOrderNo !== taken.toOrderNo)) return describeStatus(taken)
  return taken.status === unpaid ? { unpaid: String(taken.toOrderNo) } : true
}
