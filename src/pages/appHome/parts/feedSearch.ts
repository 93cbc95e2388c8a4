import type { PreferenceSort } from '@/components/preference/sorts'
import type { AuctionSearchBody } from '@/serve/auction'
import { AuctionPhase } from '@/serve/records/auction'
import type { PreferenceTag } from '@/serve/user'

export const feedTabs = ['竞价最高', '您的偏好', '即将结束', '最新上架', '今日截标'] as const

/** The tab with a price range. */
export const mostExpensiveTab = 0
/** The tab that uses the user's tags and sort. */
export const preferenceTab = 1
const newestTab = 3
const endingTodayTab = 4

type Order = Required<Pick<AuctionSearchBody, 'sortType' | 'ascSort'>>

const order = (sortType: Order['sortType'], ascSort: Order['ascSort']): Order => ({ sortType, ascSort })

const sorts: Record<PreferenceSort, Order> = {
  最新上架: order('auction_start', 'desc'),
  最快结束: order('auction_end', 'asc'),
  价格低到高: order('final_price', 'asc'),
  价格高到低: order('final_price', 'desc'),
  出价最多: order('bid_cnt', 'desc'),
}

export interface FeedCriteria {
  sort: PreferenceSort
  tags: readonly PreferenceTag[]
  /** In yuan; 0 or undefined means no limit. */
  priceMin?: number
  priceMax?: number
  /** Ids joined by commas. */
  hiddenBrokers: string
}

const tabOrders: readonly Order[] = [
  order('final_price', 'desc'),
  sorts.最快结束,
  sorts.最快结束,
  sorts.最新上架,
  order('final_price', 'desc'),
]

/** The request of a tab, without page number and timestamp. */
export function feedSearch(
  tab: number,
  { sort, tags, priceMin, priceMax, hiddenBrokers }: FeedCriteria,
): Omit<AuctionSearchBody, 'page' | 'pageSize'> {
  return {
    hideLoading: true,
    fromPage: 'home',
    fromType: tab,
    ...(tab === endingTodayTab ? { searchType: 1 } : { orderStatus: AuctionPhase.running }),
    ...(tab === preferenceTab ? sorts[sort] : tabOrders[tab]),
    ...(tab === preferenceTab && tags.length > 0 && { keyword: tags.filter(({ checked }) => checked).map(({ name }) => name) }),
    ...(tab === mostExpensiveTab && priceMin && { priceMin }),
    ...(tab === mostExpensiveTab && priceMax && { priceMax }),
    ...(hiddenBrokers && { blackAgentIds: hiddenBrokers }),
  }
}

/** True when all pages of a list use the time of the first request. The list of the newest auctions must stay current. */
export const hasFixedTime = (tab: number) => tab !== newestTab
