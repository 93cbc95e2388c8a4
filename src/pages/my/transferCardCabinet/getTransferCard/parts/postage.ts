import type { Payer, Speed } from '@/components/order/deliveryChoice'
import type { Bill } from '@/components/payment/bill'
import type { AppKVConfig } from '@/serve/config'
import type { WareTakeOutRequest } from '@/serve/order'
import { toFen, type Amount } from '@/utils/money'

// What it costs to have cards sent home from the transfer warehouse. Fen, unless it says yuan.

type Code = WareTakeOutRequest['transSportType']

export interface TransportChoice {
  payer: Extract<Payer, 'sender' | 'receiver'>
  speed: Speed
}

interface PostageRates {
  /** From this total on the parcel is free. */
  free: number
  land: number
  air: number
}

export const firstTransport: TransportChoice = { payer: 'sender', speed: 'land' }

const transports: readonly TransportChoice[] = [
  { payer: 'receiver', speed: 'land' },
  { payer: 'receiver', speed: 'air' },
  { payer: 'sender', speed: 'land' },
  { payer: 'sender', speed: 'air' },
]

/** What an order says about its way; nothing when it does not. */
export const transportOf = (code: number | undefined): TransportChoice | undefined => transports[code ?? -1]

const readFen = (value: unknown) => (value === undefined || value === null || value === '' ? Number.NaN : Number(value))

/** Nothing while one of them is unknown: no price can be named then. */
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

/** What the wallet pays of it, and what is left. */
export function splitFee(fee: number, balance: number): Pick<Bill, 'due' | 'fromBalance'> {
  const fromBalance = Math.min(fee, Math.max(0, balance))
  return { fromBalance, due: fee - fromBalance }
}
