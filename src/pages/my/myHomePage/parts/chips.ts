import type { CabinetGroup } from '@/serve/cabinet'
import { AccessSearch, CardAccess } from '@/serve/records/cabinet'

// The chips on a user's page select a list. Use a chip's kind, never its name: groups can have any name.

export type ListKind = 'running' | 'ended' | 'offers' | 'cards'

export interface Chip {
  id: string
  name: string
  kind: ListKind
  /** For cards: the accepted values of `switchSt`. */
  switchSt?: string
  /** The id of a card group. Groups have neither search nor sort. */
  groupId?: number
}

export interface Sort {
  sortType: string
  ascSort: 'asc' | 'desc'
}

const forExchange: Chip = { id: 'exchange', name: '可交换', kind: 'cards', switchSt: AccessSearch.exchange }
const onlyShown: Chip = { id: 'shown', name: '仅展示', kind: 'cards', switchSt: String(CardAccess.shown) }
const offers: Chip = { id: 'offers', name: '接报价', kind: 'offers' }
const allCards: Chip = { id: 'all', name: '全部', kind: 'cards', switchSt: AccessSearch.shown }

const brokerChips: Chip[] = [
  { id: 'running', name: '竞价中', kind: 'running' },
  { id: 'ended', name: '竞价结束', kind: 'ended' },
  offers,
  forExchange,
  onlyShown,
]
const otherChips: Chip[] = [allCards, offers, forExchange, onlyShown]

export const listChips = (isBroker: boolean, groups: readonly CabinetGroup[]): Chip[] => [
  ...(isBroker ? brokerChips : otherChips),
  ...groups.map(({ cabinetGroupID, userCabinetGroupName }): Chip => ({
    id: `group-${cabinetGroupID}`,
    name: userCabinetGroupName,
    kind: 'cards',
    switchSt: AccessSearch.notJustSale,
    groupId: cabinetGroupID,
  })),
]

export const sortsOf = {
  running: [
    ['auction_end', '竞价结束时间'],
    ['auction_start', '最新上架'],
    ['final_price', '当前竞价价格'],
    ['bid_cnt', '竞价次数'],
  ],
  ended: [
    ['auction_end', '竞价结束时间'],
    ['final_price', '当前竞价价格'],
    ['bid_cnt', '竞价次数'],
  ],
  offers: [
    ['bid_cnt', '报价最多'],
    ['expiration_at', '即将结束'],
    ['create_at', '最新上架'],
  ],
  cards: [
    ['rmb_price', '卡片价格'],
    ['on_sale_expire_ts', '卡片上架时间'],
  ],
} as const satisfies Record<ListKind, readonly (readonly [string, string])[]>

/** The initial sort of each kind of list. */
export const initialSorts = (): Partial<Record<ListKind, Sort>> => ({
  ended: { sortType: 'final_price', ascSort: 'desc' },
  offers: { sortType: 'expiration_at', ascSort: 'asc' },
})
