import { countChoices, type CardChoices } from '@/components/search/choices'
import { offerFields } from '@/components/search/searchFields'
import type { AuctionSearchBody } from '@/serve/auction'
import type { OfferSearchBody } from '@/serve/order'
import { AuctionPhase } from '@/serve/records/auction'
import { OfferPhase } from '@/serve/records/quotation'

// The requests of the two tabs.

interface ZoneSort<Body> {
  name: string
  order: Partial<Body>
  /** The rows are sold cards, without a countdown. */
  isSold?: true
}

export const auctionSorts = [
  { name: '竞价最高', order: { orderStatus: AuctionPhase.running, sortType: 'final_price', ascSort: 'desc' } },
  { name: '即将结束', order: { orderStatus: AuctionPhase.running, sortType: 'auction_end', ascSort: 'asc' } },
  { name: '最新上架', order: { orderStatus: AuctionPhase.running, sortType: 'auction_start', ascSort: 'desc' } },
  { name: '今日截标', order: { searchType: 1, sortType: 'auction_end', ascSort: 'asc' } },
  { name: '竞价售出', order: { orderStatus: AuctionPhase.sold, sortType: 'auction_end', ascSort: 'desc' }, isSold: true },
] as const satisfies readonly ZoneSort<AuctionSearchBody>[]

export const quotationSorts = [
  { name: '报价最多', order: { orderStatus: OfferPhase.open, sortType: 'bid_cnt', ascSort: 'desc' } },
  { name: '即将结束', order: { orderStatus: OfferPhase.open, sortType: 'expiration_at', ascSort: 'asc' } },
  { name: '最新上架', order: { orderStatus: OfferPhase.open, sortType: 'create_at', ascSort: 'desc' } },
  { name: '报价售出', order: { orderStatus: OfferPhase.sold, sortType: 'bid_cnt', ascSort: 'desc' }, isSold: true },
] as const satisfies readonly ZoneSort<OfferSearchBody>[]

/** `chosenAt` in ms: decides which day "ends today" means, on all pages and after a refresh. */
export const auctionOrder = (sort: (typeof auctionSorts)[number], chosenAt: number): Partial<AuctionSearchBody> => ({
  ...sort.order,
  ...('searchType' in sort.order && { timestamp: Math.floor(chosenAt / 1000) }),
})

/** For quotations, a price of 0 is a limit. */
export const quotationFields = (choices: CardChoices): Partial<OfferSearchBody> => ({
  ...offerFields(choices),
  ...(choices.lowest && { priceMin: Number(choices.lowest) }),
  ...(choices.highest && { priceMax: Number(choices.highest) }),
})

const positive = (price: string) => (Number(price) > 0 ? price : '')

/** For auctions, a price of 0 is no limit. */
export const countAuctionChoices = (choices: CardChoices) =>
  countChoices({ ...choices, lowest: positive(choices.lowest), highest: positive(choices.highest) })
