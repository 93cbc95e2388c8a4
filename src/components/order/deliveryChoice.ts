import { DeliveryType, SellType, type FeeDetail, type OrderInfo } from '@/serve/order'
import { isJersey } from '@/serve/records/cabinet'
import { isAuction, isOffer } from './readOrder'

// Delivery of the platform's own auctions

export type Payer = 'sender' | 'receiver' | 'free' | 'stored'
export type Speed = 'land' | 'air'

type Option<Value> = readonly [value: Value, name: string]

const stored: Option<Payer> = ['stored', '寄存(中转仓)']
const freeOptions: Option<Payer>[] = [['free', '包邮'], stored]
const paidOptions: Option<Payer>[] = [['sender', '寄付'], ['receiver', '到付'], stored]

export const speedOptions: Option<Speed>[] = [
  ['land', '顺丰陆运'],
  ['air', '顺丰空运'],
]

export const payerOptions = (isFree: boolean) => (isFree ? freeOptions : paidOptions)

/** The initial choice. Also used when shipping is free: the page then shows "包邮" as chosen. */
export const startChoice = { payer: 'sender' as Payer, speed: 'land' as Speed }

export function deliveryCode({ payer, speed }: typeof startChoice): DeliveryType {
  if (payer === 'stored') return DeliveryType.storage
  if (payer === 'free') return DeliveryType.prepaidAir
  if (payer === 'receiver') return speed === 'air' ? DeliveryType.collectAir : DeliveryType.collectLand
  return speed === 'air' ? DeliveryType.prepaidAir : DeliveryType.prepaidLand
}

/** The delivery type sent with the payment. When the current choice costs the sender no fee, the parcel goes by air. */
export const paidDelivery = (choice: typeof startChoice, { shipFee }: Pick<FeeDetail, 'shipFee'>) =>
  choice.payer === 'sender' && !shipFee ? DeliveryType.prepaidAir : deliveryCode(choice)

/**
 * Whether an order total is large enough for free shipping. Cards from a single warehouse use its own threshold, if it has one; all
 * others use the platform's threshold, `configured`. Amounts in fen.
 */
export function isShippedFree(total: number, { shipFeeDetail }: Pick<FeeDetail, 'shipFeeDetail'>, configured: unknown): boolean {
  const [first, ...others] = shipFeeDetail ?? []
  const warehouseThreshold = others.length === 0 ? first?.feeShipMinTotalCost : undefined
  const threshold = warehouseThreshold || Number(configured) || 0
  return threshold === 0 || (threshold > 0 && total > 0 && total >= threshold)
}

// Delivery of all other orders

const mail: Option<DeliveryType> = [DeliveryType.mail, '快递邮寄']
const pickup: Option<DeliveryType> = [DeliveryType.pickup, '自提']
const transfer: Option<DeliveryType> = [DeliveryType.warehouse, '中转']

/** Whether the card lies in the transfer warehouse. It stays there after the sale. */
export const isStoredOffer = (order: Pick<OrderInfo, 'sellType' | 'sellerCabinetBrief'>) =>
  isOffer(order) && Number(order.sellerCabinetBrief?.[0]?.wareCabinetId) > 0

/** Returns one option when the delivery was agreed upon before, and none for auctions: their seller decides. */
export function deliveryOptions(order: OrderInfo): Option<DeliveryType>[] {
  if (isAuction(order)) return []
  if (order.sellType === SellType.sale) return isJersey(order) ? [mail] : [mail, pickup, transfer]
  if (!isOffer(order)) return [[mail, pickup].find(([code]) => code === order.diliveryType) ?? [order.diliveryType, transfer[1]]]
  if (isJersey(order)) return [mail, pickup]
  return isStoredOffer(order) ? [[DeliveryType.storage, stored[1]]] : [transfer, mail]
}
