import { isExchange, isPlainSale, readAddress, readOrderData, sideOf, type OrderSide } from '@/components/order/readOrder'
import { DeliveryType, OrderStatus, type OrderInfo, type OrderLogistics, type TrackEntry } from '@/serve/order'
import type { ShippingAddress } from '@/serve/user'
import { asTrusted, asListOf, readJson } from '@/platform/records'

/** Whether an order can have parcels by now. */
export function hasParcels(order: OrderInfo): boolean {
  const { status, diliveryType } = order
  if (status === OrderStatus.done || status === OrderStatus.doneUnsettled) return true
  const isUnderWay = status === OrderStatus.shipped || (isExchange(order) && status === OrderStatus.paid)
  return isUnderWay && diliveryType !== DeliveryType.pickup
}

export interface SortedParcels {
  /** Comes to the viewer; in a sale both sides follow the one that there is. */
  own?: OrderLogistics
  /** Goes to the other side. */
  other?: OrderLogistics
}

/** Of several parcels one way the last registered one counts. */
export function sortParcels(order: OrderInfo, parcels: readonly OrderLogistics[], me: number): SortedParcels {
  const isBuyer = sideOf(order, me) === 'buyer'
  // It lies beside the cards that are in it.
  if (!isExchange(order)) return { [isBuyer || isPlainSale(order) ? 'own' : 'other']: parcels.at(-1) }
  const isOwn = ({ type, userId }: OrderLogistics) => (type === 1 ? isBuyer : type === 2 ? !isBuyer : Number(userId) !== me)
  const newest = (list: OrderLogistics[]) => [...list].sort((a, b) => b.logisticsId - a.logisticsId)[0]
  return { own: newest(parcels.filter(isOwn)), other: newest(parcels.filter((parcel) => !isOwn(parcel))) }
}

/** The latest first. */
export function readTrack({ jsonData }: Pick<OrderLogistics, 'jsonData'>): TrackEntry[] {
  return readJson(jsonData, asListOf(asTrusted<TrackEntry>)) ?? []
}

/** How far the parcel to a side has got by way of the transfer warehouse; 0 also when it goes another way. */
export function warehouseLeg(order: OrderInfo, side: OrderSide): number {
  if (order.diliveryType !== DeliveryType.warehouse) return 0
  const { warehouseSellerStatus, warehouseBuyerStatus } = readOrderData(order)
  return (side === 'buyer' ? warehouseSellerStatus : warehouseBuyerStatus) ?? 0
}

/** Where the parcel to a side goes now: to the transfer warehouse, until that has sent it on. */
export function receivingAddress(order: OrderInfo, side: OrderSide, warehouse: ShippingAddress | undefined): ShippingAddress | undefined {
  const { buyerAddressJson, sellerAddressJson } = readOrderData(order)
  const isSentOn = order.diliveryType !== DeliveryType.warehouse || warehouseLeg(order, side) > 1
  return isSentOn ? readAddress(side === 'buyer' ? buyerAddressJson : sellerAddressJson) : warehouse
}
