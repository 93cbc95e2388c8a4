import { fetchOrder } from '@/components/order/fetchOrder'
import { readAddress, readOrderData } from '@/components/order/readOrder'
import { fetchWarehouseCards, describeStatus } from '@/components/warehouse/fetchWarehouseCards'
import type { WareTakeOutRequest } from '@/serve/order'
import { WareStatus } from '@/serve/records/warehouse'
import type { Outcome } from '@/services/outcome'

const { stored, unpaid, shipping } = WareStatus

interface UnpaidTakeOut {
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
}: WareTakeOutRequest): Promise<UnpaidTakeOut | Outcome | undefined> {
  const cards = await fetchWarehouseCards(ids)
  if (!cards) return undefined
  const movedCard = cards.find(({ status }) => status !== stored && status !== unpaid && status !== shipping)
  if (movedCard) return describeStatus(movedCard)
  if (cards.length < ids.length) return '卡片已不在中转仓'
  const takenOut = cards.find(({ status }) => status !== stored)
  if (!takenOut) return false
  // A delivery without a fee may have no order number.
  if (!takenOut.toOrderNo) return takenOut.status === shipping
  const order = await fetchOrder(String(takenOut.toOrderNo))
  if (!order) return undefined
  const { transportType = 0, buyerAddressJson } = readOrderData(order)
  const isSame = transportType === transSportType && (readAddress(buyerAddressJson)?.addressId ?? addressID) === addressID
  if (!isSame || cards.some(({ toOrderNo }) => toOrderNo !== takenOut.toOrderNo)) return describeStatus(takenOut)
  return takenOut.status === unpaid ? { unpaid: String(takenOut.toOrderNo) } : true
}
