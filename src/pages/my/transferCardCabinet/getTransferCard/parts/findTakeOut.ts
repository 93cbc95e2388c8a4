import { fetchOrder } from '@/components/order/fetchOrder'
import { readAddress, readOrderData } from '@/components/order/readOrder'
import { fetchWarehouseCards, describeStatus } from '@/components/warehouse/fetchWarehouseCards'
import type { WareTakeOutRequest } from '@/serve/order'
import { WareStatus } from '@/serve/records/warehouse'
import type { Outcome } from '@/services/outcome'

const { stored, unpaid, shipping } = WareStatus

interface TakenOut {
  /** Number of the order whose fee is unpaid. */
  unpaid: string
}

/**
 * Checks whether this delivery was ordered, after a request without a response. Returns a text if something else has happened to
 * the cards, such as a request from the account's other phone, and undefined if a request failed.
 */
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
  // A delivery without a fee may have no order number.
  if (!taken.toOrderNo) return taken.status === shipping
  const order = await fetchOrder(String(taken.toOrderNo))
  if (!order) return undefined
  const { transportType = 0, buyerAddressJson } = readOrderData(order)
  const isSame = transportType === transSportType && (readAddress(buyerAddressJson)?.addressId ?? addressID) === addressID
  if (!isSame || stays.some(({ toOrderNo }) => toOrderNo !== taken.toOrderNo)) return describeStatus(taken)
  return taken.status === unpaid ? { unpaid: String(taken.toOrderNo) } : true
}
