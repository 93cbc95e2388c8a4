import type { Player } from './card'

/** "cn" at home, "overseas", or both. */
export type TradeScope = 'cn' | 'overseas' | 'global'

/** Filters of the checklist; only those in force are present. */
export interface ChecklistFilters {
  sportId?: number
  /** Rookie, signed, with a piece of a jersey. */
  rc?: 1
  auto?: 1
  patch?: 1
  /** English name. */
  player?: string
  brand?: string
  year?: string
  setName?: string
  cardNum?: string
  /** Print run; 0 for cards without one. */
  printNum?: number
}

export interface ChecklistFacetQuery extends ChecklistFilters {
  /** 7, 30, 90, 180, 365, 730, or -1 for all. */
  lastDayCount: number
  /** Its own filter doesn't count for the values of this one. */
  aggExcludeField?: 'brand' | 'year' | 'set_name'
}

interface Facet {
  key?: string | number
}

export interface ChecklistFacets {
  total?: number
  brands?: Facet[] | null
  setNames?: Facet[] | null
  years?: Facet[] | null
  cardNums?: Facet[] | null
  printNums?: Facet[] | null
}

export interface PriceIndexQuery extends ChecklistFilters {
  lastDayCount: number
  /** 1 at home, 2 overseas, 3 both. */
  marketType: number
}

export interface PriceIndexPoint {
  date: string
  global?: number
  domestic?: number
  overseas?: number
  validCardNum?: number
}

export interface PriceIndexSeries {
  /** Number of checklist cards. */
  totalCheckList?: number
  totalTradeCount?: number
  index_data?: PriceIndexPoint[] | null
}

interface ChecklistPageQuery extends ChecklistFilters {
  /** Both the number of the page. */
  pageNumber: number
  page: number
  pageSize: number
  timeScope: 'week' | 'month' | 'quarter' | 'half' | 'year' | '2year' | 'all'
  orderType?: 'asc' | 'desc'
}

export interface ChecklistListQuery extends ChecklistPageQuery {
  tradeScope: TradeScope
  sortField?: 'price' | 'soldTime' | 'soldCount'
  /** Yuan. */
  minPrice?: number
  maxPrice?: number
}

export interface MarketOpportunityQuery extends ChecklistPageQuery {
  sortField?: 'priceDiff' | 'cost'
}

export interface ChecklistListItem {
  id: number
  /** Object key or address. */
  imgOss?: string
  title?: string
  /** Where the latest sale was: 0 overseas, 1 at home. */
  tradePosition?: number
  /** Yuan. */
  latestPrice?: number
  /** The same in US dollars, of a sale overseas. */
  latestPriceRaw?: number
  /** Only its sign counts. */
  priceDelta?: number
  /** Per cent, with its sign. */
  priceDeltaPercent?: number
  /** Number of sales. */
  totalVolume?: number
  latestTradeDate?: string
}

/** A card whose prices at home and overseas differ. */
export interface MarketOpportunityItem {
  id: number
  imgOss?: string
  title?: string
  /** Per cent; 0 or more: cheaper at home. */
  priceDiffPercent?: number
  /** Yuan, like `overseasPrice` and `priceDiff`. */
  localPrice?: number
  overseasPrice?: number
  overseasPriceUsd?: number
  priceDiff?: number
  /** Where it can be bought. */
  ebayItemId?: string
  auctionItemId?: number
}

export interface ChecklistCardDetail {
  imgOss?: string
  title?: string
  soldCount?: number
  viewCount?: number
  /** Grades that have a valuation. */
  grades?: string[] | null
  player?: string
  year?: string | number
  brand?: string
  setName?: string
  printNum?: string | number
  cardSet?: string
  /** The team's Chinese name. */
  cteam?: string
  sportId?: number
}

export interface CardValuationQuery {
  /** The checklist card's id. */
  tempId: number
  /** The value of 1 each day, 2 the average of 7 days, 3 that of 30 days. */
  daysMode: number
  grade?: string
}

export interface CardValuationPoint {
  date: string
  /** Yuan. */
  domestic?: number
  /** US dollars. */
  overseas?: number
}

export interface ChecklistTradeHistory {
  statistics?: { totalTrades?: number; avgPrice?: number; minPrice?: number; maxPrice?: number }
  trades?: { date: string; avgPrice: number }[] | null
}

export interface TradeDataQuery {
  /** The checklist card's id. */
  cardSetItemId: number
  grade?: string
  orderType?: 'asc' | 'desc'
  sortField?: 'price' | 'endTime'
  /** Both the number of the page. */
  pageNumber: number
  page: number
  pageSize: number
  tradeScope: TradeScope
}

export interface TradeErrorReport {
  /** `tradeId` and `cardsetItemID` of the trade. */
  tradeId?: string | number
  cardSetItemId?: number
  reason: string
}

export interface PlayerGroup {
  letter: string
  players: Player[]
}
