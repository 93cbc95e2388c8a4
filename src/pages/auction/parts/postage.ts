import type { AppKVConfig, ShipRule } from '@/serve/config'
import { centsToYuan, formatThousands } from '@/utils/money'

type Fees = Pick<AppKVConfig, 'min_no_ship_fee_order_amount' | 'ship_fee' | 'air_ship_fee'>

/** The platform's shipping fees, as texts in yuan; undefined until all are known. Orders from `limit` on ship free. */
export function platformPostage({ min_no_ship_fee_order_amount, ship_fee, air_ship_fee }: Fees) {
  const [limit, road, air] = [min_no_ship_fee_order_amount, ship_fee, air_ship_fee].map((fen) => centsToYuan(String(fen ?? '')))
  return limit && road && air ? { limit, road, air } : undefined
}

function merchantText(rules: readonly ShipRule[]): string {
  const fees = rules.filter(({ isFreightCollect }) => !isFreightCollect).map(({ shipFee = 0 }) => shipFee)
  if (fees.length === 0) return '运费到付'
  const [least, most] = [Math.min(...fees), Math.max(...fees)].map((fee) => formatThousands(fee, Number.isInteger(fee) ? 0 : 2))
  return `运费按地区${least === most ? '' : `${least}至`}${most}元${fees.length < rules.length ? '或到付' : ''}`
}

/** Shipping costs in a few words, for the bid confirmation. `rules`: the merchant's own rules, if any. */
export function postageText(config: Fees, rules?: readonly ShipRule[]): string {
  if (rules) return rules.length > 0 ? merchantText(rules) : '运费见物流规则'
  const fees = platformPostage(config)
  return fees ? `运费陆运${fees.road}元、空运${fees.air}元，满${fees.limit}元包邮` : '运费见物流规则'
}
