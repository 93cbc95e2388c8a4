import { isExchange, isPlainSale, readAddress, readOrderData, sideOf, type OrderSide } from '@/components/order/readOrder'
import { DeliveryType, OrderStatus, type OrderInfo, type OrderLogistics, type TrackEntry } from '@/serve/order'
import type { ShippingAddress } from '@/serve/user'
import { asTrusted, asListOf, readJson } from '@/platform/records'

/** Whether parcels can exist yet. */
export function hasParcels(order: OrderInfo): boolean {
  const { status, diliveryType } = order
  if (status === OrderStatus.done || status === OrderStatus.doneUnsettled) return true
  const isUnderWay = status === OrderStatus.shipped || (isExchange(order) && status === OrderStatus.paid)
  return isUnderWay && diliveryType !== DeliveryType.pickup
}

export interface SortedParcels {
  /** The parcel sent to the viewer. In a sale both sides see the only parcel here. */
  own?: OrderLogistics
  /** The parcel sent to the other side. */
  other?: OrderLogistics
}

/** Sorts parcels by receiver. Of several with the same receiver, the newest counts. */
export function sortParcels(order: OrderInfo, parcels: readonly OrderLogistics[], me: number): SortedParcels {
  const isBuyer = sideOf(order, me) === 'buyer'
  // There is only one parcel. It is shown beside its cards.
  if (!isExchange(order)) return { [isBuyer || isPlainSale(order) ? 'own' : 'other']: parcels.at(-1) }
  const isOwn = ({ type, userId }: OrderLogistics) => (type === 1 ? isBuyer : type === 2 ? !isBuyer : Number(userId) !== me)
  const newest = (list: OrderLogistics[]) => [...list].sort((a, b) => b.logisticsId - a.logisticsId)[0]
  return { own: newest(parcels.filter(isOwn)), other: newest(parcels.filter((parcel) => !isOwn(parcel))) }
}

/** The tracking history, latest entry first. */
export function readTrack({ jsonData }: Pick<OrderLogistics, 'jsonData'>): TrackEntry[] {
  return readJson(jsonData, asListOf(asTrusted<TrackEntry>)) ?? []
}

/** How far the parcel for `side` has come in the transfer warehouse, see `warehouseLegText`. 0 when it isn't sent there. */
export function warehouseLeg(order: OrderInfo, side: OrderSide): number {
  if (order.diliveryType !== DeliveryType.warehouse) return 0
  const { warehouseSellerStatus, warehouseBuyerStatus } = readOrderData(order)
  return (side === 'buyer' ? warehouseSellerStatus : warehouseBuyerStatus) ?? 0
}

/** The parcel's current destination: the transfer warehouse, and after it the receiver. */
export function receivingAddress(order: OrderInfo, side: OrderSide, warehouse: ShippingAddress | undefined): ShippingAddress | undefined {
  const { buyerAddressJson, sellerAddressJson } = readOrderData(order)
  const isSentOn = order.diliveryType !== DeliveryType.warehouse || warehouseLeg(order, side) > 1
  return isSentOn ? readAddress(side === 'buyer' ? buyerAddressJson : sellerAddressJson) : warehouse
}
