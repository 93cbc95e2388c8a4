import { createFilter } from '@/components/list/createFilter'
import type { Sport } from '@/serve/cabinet'

/** 0 = all, 1 = only those, 2 = only the others. */
type Wish = 0 | 1 | 2

/** 0 = not sorted by it, 1 = up, 2 = down. */
export type Direction = 0 | 1 | 2

/** Whose auctions: 0 everybody's, 1 the platform's, 2 those of merchants; from 10 on those of outside houses. */
export type Seller = 0 | 1 | 2 | 10 | 15 | 16

/** By what cards are searched. A page offers some of it in its `CardFilterSheet`; the rest stays as it starts. */
export interface CardChoices {
  sports: readonly Sport[]
  rookie: Wish
  signed: Wish
  graded: Wish
  byPrice: Direction
  byTime: Direction
  /** As typed; an empty end is open. */
  lowest: string
  highest: string
  /** The same for what a card is estimated at. No sheet asks for it, saved searches may hold it. */
  lowestEstimate: string
  highestEstimate: string
  seller: Seller
  /** Of the platform's warehouses, those that are not searched. */
  withoutWarehouses: readonly number[]
  /** Only cards that the platform keeps. */
  isKept: boolean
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
  isKept: false,
})

export const createCardFilter = () => createFilter(noChoices)

export type CardFilter = ReturnType<typeof createCardFilter>

/** What stands behind "筛选 ·": each sport counts, and each other thing by which cards are narrowed down. */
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
  isKept,
}: CardChoices) =>
  sports.length + [rookie, signed, graded, lowest || highest, lowestEstimate || highestEstimate, seller, isKept].filter(Boolean).length
