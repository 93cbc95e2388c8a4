import type { Payer, Speed } from '@/components/order/deliveryChoice'
import type { Bill } from '@/components/payment/bill'
import type { AppKVConfig } from '@/serve/config'
import type { WareTakeOutRequest } from '@/serve/order'
import { toFen, type Amount } from '@/utils/money'

// Shipping fees for cards from the transfer warehouse. Amounts are in fen, except for parameters called `yuan`.

type Code = WareTakeOutRequest['transSportType']

export interface TransportChoice {
  payer: Extract<Payer, 'sender' | 'receiver'>
  speed: Speed
}

interface PostageRates {
  /** Shipping is free for cards worth this total or more. */
  free: number
  land: number
  air: number
}

export const defaultTransport: TransportChoice = { payer: 'sender', speed: 'land' }

const transports: readonly TransportChoice[] = [
  { payer: 'receiver', speed: 'land' },
  { payer: 'receiver', speed: 'air' },
  { payer: 'sender', speed: 'land' },
  { payer: 'sender', speed: 'air' },
]

export const transportOf = (code: number | undefined): TransportChoice | undefined => transports[code ?? -1]

const readFen = (value: unknown) => (value === undefined || value === null || value === '' ? Number.NaN : Number(value))

/** Returns undefined if any rate is unknown, because then no fee can be computed. */
export function readRates({
  min_no_ship_fee_order_amount,
  ship_fee,
  air_ship_fee,
}: Pick<AppKVConfig, 'min_no_ship_fee_order_amount' | 'ship_fee' | 'air_ship_fee'>): PostageRates | undefined {
  const rates = { free: readFen(min_no_ship_fee_order_amount), land: readFen(ship_fee), air: readFen(air_ship_fee) }
  return Object.values(rates).every(Number.isFinite) ? rates : undefined
}

export const isFree = (yuan: Amount, rates: PostageRates) => toFen(yuan) >= rates.free

export function planParcel(yuan: Amount, rates: PostageRates, { payer, speed }: TransportChoice): { code: Code; fee: number } {
  if (isFree(yuan, rates)) return { code: 0, fee: 0 }
  const code = transports.findIndex((transport) => transport.payer === payer && transport.speed === speed) as Code
  return { code, fee: payer === 'sender' ? rates[speed] : 0 }
}

/** Splits a fee into the part paid from the wallet's balance and the rest. */
export function splitFee(fee: number, balance: number): Pick<Bill, 'due' | 'fromBalance'> {
  const fromBalance = Math.min(fee, Math.max(0, balance))
  return { fromBalance, due: fee - fromBalance }
}
