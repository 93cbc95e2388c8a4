/*
 * Holds the search form's starting values and turns the filled form into a request for auctions.
 * Wishes left at their start values are omitted from the body rather than sent as 0 or empty text,
 * except for the sort, which is always sent.
 */
import type { AuctionSearchBody } from '@/serve/auction'

const sorts = {
  cheapest: { sortType: 'final_price', ascSort: 'asc' },
  dearest: { sortType: 'final_price', ascSort: 'desc' },
  soonest: { sortType: 'auction_end', ascSort: 'asc' },
  latest: { sortType: 'auction_end', ascSort: 'desc' },
} as const satisfies Record<string, Pick<AuctionSearchBody, 'sortType' | 'ascSort'>>

export const yesOrNo = [
  [0, '全部'],
  [1, '是'],
  [2, '否'],
] as const

/** 0: whatever. */
type Wish = (typeof yesOrNo)[number][0]

/**
 * A function, so that each call gets a fresh object and resetting a form cannot pick up earlier
 * changes.
 */
export const startWishes = () => ({
  /** Chinese names. */
  sports: [] as readonly string[],
  sort: 'soonest' as keyof typeof sorts,
  rc: 0 as Wish,
  sign: 0 as Wish,
  isGrade: 0 as Wish,
  /** Yuan, as typed. */
  lowest: '',
  highest: '',
})

/** Running auctions by what the user typed and chose. */
export function auctionSearch(keyword: string, wishes: ReturnType<typeof startWishes>): Omit<AuctionSearchBody, 'page' | 'pageSize'> {
  const { sports, sort, rc, sign, isGrade, lowest, highest } = wishes
  // Empty text becomes 0 and text that is no number becomes NaN. Neither is above 0, so the limit
  // is left out below, while '300' is sent as 300.
  const [priceMin, priceMax] = [Number(lowest), Number(highest)]
  return {
    fromPage: 'search',
    orderStatus: '1',
    ...sorts[sort],
    ...(keyword && { keyword }),
    ...(sports.length > 0 && { cardType: sports.join(',') }),
    ...(rc && { rc }),
    ...(sign && { sign }),
    ...(isGrade && { isGrade }),
    ...(priceMin > 0 && { priceMin }),
    ...(priceMax > 0 && { priceMax }),
  }
}
