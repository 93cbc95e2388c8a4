import { createFilter } from '@/components/list/createFilter'
import type { CabinetSearchBody } from '@/serve/cabinet'

/** 0 = not sorted by it. */
export type Direction = 0 | 1 | 2

/** 0 = all, 1 = only those, 2 = only the others. */
export interface CardKinds {
  rookie: 0 | 1 | 2
  signed: 0 | 1 | 2
  graded: 0 | 1 | 2
}

export const anyKind: CardKinds = { rookie: 0, signed: 0, graded: 0 }

export interface CabinetChoices extends CardKinds {
  /** Chinese names. */
  sports: readonly string[]
  byPrice: Direction
  byTime: Direction
  /** Whole yuan, as typed. */
  lowest: string
  highest: string
}

export const createCabinetFilter = () =>
  createFilter<CabinetChoices>(() => ({ sports: [], byPrice: 0, byTime: 0, ...anyKind, lowest: '', highest: '' }))

const keys = { price: 'rmb_price', time: 'on_sale_expire_ts' }
const orders = ['', 'asc', 'desc'] as const

/** Two keys can only be sorted in the same direction; against each other they sort nothing. */
function sortBy({ byPrice, byTime }: Pick<CabinetChoices, 'byPrice' | 'byTime'>): Pick<CabinetSearchBody, 'sortType' | 'ascSort'> {
  if (byPrice && byTime) return byPrice === byTime ? { sortType: `${keys.price},${keys.time}`, ascSort: `${orders[byPrice]},${orders[byPrice]}` } : {}
  if (byPrice) return { sortType: keys.price, ascSort: orders[byPrice] }
  if (byTime) return { sortType: keys.time, ascSort: orders[byTime] }
  return {}
}

export const kindFields = ({ signed, rookie, graded }: CardKinds) => ({ ...(signed && { sign: signed }), ...(rookie && { rc: rookie }), ...(graded && { isGrade: graded }) })

/** What a search sends of the choices and of the text in its field. */
export function searchFields(choices: CabinetChoices, text = ''): Partial<CabinetSearchBody> {
  const cardType = choices.sports.join(',')
  const keyword = text + cardType
  return {
    ...(cardType && { cardType }),
    ...(keyword && { keyword }),
    ...sortBy(choices),
    ...(choices.lowest && { priceMin: Math.floor(Number(choices.lowest)) }),
    ...(choices.highest && { priceMax: Math.floor(Number(choices.highest)) }),
    ...kindFields(choices),
  }
}
