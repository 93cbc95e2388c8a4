import type { AuctionSearchBody } from '@/serve/auction'
import type { OfferSearchBody } from '@/serve/order'

/** Other pages refer to a tab by its index in this list, even when some tabs are hidden. */
const searchTabs = [
  { kind: 'running', name: '竞价中' },
  { kind: 'sold', name: '竞价售出' },
  { kind: 'exchange', name: '交换' },
  { kind: 'offers', name: '接报价' },
  { kind: 'shops', name: '卡社' },
  { kind: 'people', name: '用户' },
] as const

export type Kind = (typeof searchTabs)[number]['kind']
export type CardKind = Exclude<Kind, 'shops' | 'people'>

/** `ofSport`: the search is limited to one sport, which shops and users don't have. */
export function visibleTabs({ offers, ofSport }: { offers: boolean; ofSport: boolean }) {
  return searchTabs.filter(({ kind }) => (kind !== 'offers' || offers) && !(ofSport && (kind === 'shops' || kind === 'people')))
}

/** Index of a tab among the visible ones; 0 when it is hidden. `value`: its index in `searchTabs`. */
export function visibleIndexOf(tabs: ReturnType<typeof visibleTabs>, value: number | undefined): number {
  return Math.max(
    0,
    tabs.findIndex((tab) => tab === searchTabs[value ?? 0]),
  )
}

export const tabIndexOf = (kind: Kind) => searchTabs.findIndex((tab) => tab.kind === kind)

export interface Sort<Key extends string> {
  sortType: Key
  ascSort: 'asc' | 'desc'
}

type AuctionKey = NonNullable<AuctionSearchBody['sortType']>

export interface Sorts {
  running: Sort<AuctionKey>
  sold: Sort<AuctionKey>
  exchange: Sort<'rmb_price' | 'on_sale_expire_ts'>
  offers: Sort<NonNullable<OfferSearchBody['sortType']>>
}

export const firstSorts = (): Sorts => ({
  running: { sortType: 'auction_end', ascSort: 'asc' },
  sold: { sortType: 'auction_end', ascSort: 'desc' },
  exchange: { sortType: 'rmb_price', ascSort: 'desc' },
  offers: { sortType: 'bid_cnt', ascSort: 'desc' },
})

export const sortNames: { readonly [Of in CardKind]: readonly (readonly [Sorts[Of]['sortType'], string])[] } = {
  running: [
    ['auction_end', '竞价结束时间'],
    ['auction_start', '最新上架'],
    ['final_price', '当前竞价价格'],
    ['bid_cnt', '竞价次数'],
  ],
  sold: [
    ['auction_end', '竞价结束时间'],
    ['final_price', '当前竞价价格'],
    ['bid_cnt', '竞价次数'],
  ],
  exchange: [
    ['rmb_price', '卡片价格'],
    ['on_sale_expire_ts', '卡片上架时间'],
  ],
  offers: [
    ['bid_cnt', '报价次数'],
    ['expiration_at', '竞价结束时间'],
    ['create_at', '最新上架'],
  ],
}
