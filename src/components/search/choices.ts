import { createFilter } from '@/components/list/createFilter'
import type { Sport } from '@/serve/cabinet'

/** 0 all, 1 only these, 2 all others. */
type Inclusion = 0 | 1 | 2

/** 0 not sorted, 1 ascending, 2 descending. */
export type Direction = 0 | 1 | 2

/** The seller of auctions: 0 all, 1 the platform, 2 merchants, from 10 on external auction houses. */
export type Seller = 0 | 1 | 2 | 10 | 15 | 16

/** The options of a card search. A page offers some of them in its `CardFilterSheet`; the others keep their defaults. */
export interface CardChoices {
  sports: readonly Sport[]
  rookie: Inclusion
  signed: Inclusion
  graded: Inclusion
  byPrice: Direction
  byTime: Direction
  /** Price limits as typed; empty for no limit. */
  lowest: string
  highest: string
  /** Limits for the estimated price. Not offered in any sheet, but saved searches can contain them. */
  lowestEstimate: string
  highestEstimate: string
  seller: Seller
  /** Ids of the platform's warehouses that the user has excluded. */
  withoutWarehouses: readonly number[]
  /** Only cards stored in the platform's warehouse. */
  inWarehouse: boolean
}

const noChoices = (): CardChoices => ({
  sports: [],
  rookie: 0,
  signed: 0,
  graded: 0,
  byPrice: 0,
  byTime: 0,
  lowest: '',
  highest: '',
  lowestEstimate: '',
  highestEstimate: '',
  seller: 0,
  withoutWarehouses: [],
  inWarehouse: false,
})

export const createCardFilter = () => createFilter(noChoices)

export type CardFilter = ReturnType<typeof createCardFilter>

/** The number shown beside "筛选": each sport counts, and each other active filter option. */
export const countChoices = ({
  sports,
  rookie,
  signed,
  graded,
  lowest,
  highest,
  lowestEstimate,
  highestEstimate,
  seller,
  inWarehouse,
}: CardChoices) =>
  sports.length + [rookie, signed, graded, lowest || highest, lowestEstimate || highestEstimate, seller, inWarehouse].filter(Boolean).length
