import type { AuctionSearchBody } from '@/serve/auction'
import type { CabinetSearchBody } from '@/serve/cabinet'
import type { OfferSearchBody } from '@/serve/order'
import { dollarsToYuan } from '@/utils/money'
import { firstName } from '@/utils/text'
import type { CardChoices } from './choices'

// Request fields of each search for the chosen options. Fields without a choice are left out.

type Page = 'page' | 'pageSize'

/** Searches use only the first name of a sport such as "篮球/Basketball". */
export const sportNames = ({ sports }: Pick<CardChoices, 'sports'>) => sports.map(({ name }) => firstName(name)).join(',')

const sportIds = ({ sports }: CardChoices) => sports.map(({ id }) => id).join(',')

const kindFields = ({ signed, rookie, graded }: CardChoices) => ({
  ...(signed && { sign: signed }),
  ...(rookie && { rc: rookie }),
  ...(graded && { isGrade: graded }),
})

const priceFields = ({ lowest, highest }: CardChoices, convert: (typed: string) => number = Number) => ({
  ...(Number(lowest) > 0 && { priceMin: convert(lowest) }),
  ...(Number(highest) > 0 && { priceMax: convert(highest) }),
})

const orders = [undefined, 'asc', 'desc'] as const

/** Sorts by price, or else by time. Undefined when neither was chosen. */
function sortFields<Key extends string>({ byPrice, byTime }: CardChoices, price: Key, time: Key) {
  const ascSort = orders[byPrice || byTime]
  return ascSort && { sortType: byPrice ? price : time, ascSort }
}

/** `warehouses`: ids of all warehouses that the filter offers. */
export function auctionFields(choices: CardChoices, warehouses: readonly number[] = []): Partial<Omit<AuctionSearchBody, Page>> {
  const { seller, withoutWarehouses, lowestEstimate, highestEstimate } = choices
  const cardType = sportNames(choices)
  const wareconfigIds = warehouses.filter((id) => !withoutWarehouses.includes(id))
  return {
    ...sortFields(choices, 'final_price', 'auction_end'),
    ...(cardType && { cardType }),
    ...kindFields(choices),
    ...priceFields(choices),
    ...(Number(lowestEstimate) > 0 && { aiPriceMin: Number(lowestEstimate) }),
    ...(Number(highestEstimate) > 0 && { aiPriceMax: Number(highestEstimate) }),
    ...((seller === 1 || seller === 2) && { onlyShowShop: seller - 1 }),
    ...(seller === 1 && wareconfigIds.length > 0 && { wareconfigIds }),
    ...(seller >= 10 && { searchAuctionType: [seller] }),
  }
}

/** For auctions on eBay. The user types dollars, but the request needs yuan. */
export function ebayAuctionFields(choices: CardChoices, dollarRate: number): Partial<Omit<AuctionSearchBody, Page>> {
  const ids = sportIds(choices)
  return { ...kindFields(choices), ...priceFields(choices, (dollars) => dollarsToYuan(dollars, dollarRate)), ...(ids && { sportIds: ids }) }
}

export function cabinetFields(choices: CardChoices): Partial<CabinetSearchBody> {
  const cardType = sportNames(choices)
  return {
    ...sortFields(choices, 'rmb_price', 'on_sale_expire_ts'),
    ...(cardType && { cardType }),
    ...kindFields(choices),
    ...priceFields(choices),
  }
}

/**
 * Fields for the user's own cabinet. The backend can sort by price and time together, but only in the same direction. Sports are
 * also part of the keyword.
 */
export function ownCabinetFields(choices: CardChoices, text = ''): Partial<CabinetSearchBody> {
  const { byPrice, byTime } = choices
  const { sortType, ascSort, ...fields } = cabinetFields(choices)
  const keyword = text + sportNames(choices)
  const sort =
    byPrice && byTime
      ? byPrice === byTime && { sortType: 'rmb_price,on_sale_expire_ts', ascSort: `${ascSort},${ascSort}` }
      : ascSort && { sortType, ascSort }
  return { ...sort, ...(keyword && { keyword }), ...fields }
}

/** Prices are sent as typed: in dollars for listings on eBay. */
export function offerFields(choices: CardChoices): Partial<Omit<OfferSearchBody, Page>> {
  const sportId = sportIds(choices)
  return { ...priceFields(choices), ...kindFields(choices), ...(sportId && { sportId }), ...(choices.inWarehouse && { isWareCard: 1 }) }
}
