import { DeliveryType, type FeeDetail } from '@/serve/order'

// How the platform's own auctions can reach their winner: who pays the courier, by land or by air, or not at all.

export type Payer = 'sender' | 'receiver' | 'free' | 'stored'
export type Speed = 'land' | 'air'

export interface DeliveryOption<Value extends string> {
  value: Value
  label: string
}

const stored: DeliveryOption<Payer> = { value: 'stored', label: '寄存(中转仓)' }
const freeOptions: DeliveryOption<Payer>[] = [{ value: 'free', label: '包邮' }, stored]
const paidOptions: DeliveryOption<Payer>[] = [{ value: 'sender', label: '寄付' }, { value: 'receiver', label: '到付' }, stored]

export const speedOptions: DeliveryOption<Speed>[] = [
  { value: 'land', label: '顺丰陆运' },
  { value: 'air', label: '顺丰空运' },
]

export const payerOptions = (isFree: boolean) => (isFree ? freeOptions : paidOptions)

/** Until the user chooses: fees are asked for by land, and what is free shows as chosen. */
export const startChoice = { payer: 'sender' as Payer, speed: 'land' as Speed }

export function deliveryCode({ payer, speed }: typeof startChoice): DeliveryType {
  if (payer === 'stored') return DeliveryType.storage
  if (payer === 'free') return DeliveryType.prepaidAir
  if (payer === 'receiver') return speed === 'air' ? DeliveryType.collectAir : DeliveryType.collectLand
  return speed === 'air' ? DeliveryType.prepaidAir : DeliveryType.prepaidLand
}

/** What goes out with the payment: where the sender pays nothing, the parcel flies. `fees` must be those of the present choice. */
export const paidDelivery = (choice: typeof startChoice, { shipFee }: Pick<FeeDetail, 'shipFee'>) =>
  choice.payer === 'sender' && !shipFee ? DeliveryType.prepaidAir : deliveryCode(choice)

/** A single warehouse says from which total on it ships for nothing; otherwise the platform does. All in fen. */
export function isShippedFree(total: number, { shipFeeDetail }: Pick<FeeDetail, 'shipFeeDetail'>, configured: unknown): boolean {
  const [only, ...others] = shipFeeDetail ?? []
  const own = others.length === 0 ? only?.feeShipMinTotalCost : undefined
  const threshold = own || Number(configured) || 0
  return threshold === 0 || (threshold > 0 && total > 0 && total >= threshold)
}
