import type { Player } from './card'

/** Domestic trades, overseas trades, or both. */
export type TradeScope = 'cn' | 'overseas' | 'global'

/** Filters of the checklist. Unused filters are absent. */
export interface ChecklistFilters {
  sportId?: number
  /** Rookie card. `auto`: signed. `patch`: with a piece of a jersey. */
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
  /** 7, 30, 90, 180, 365 or 730 days, or -1 for all. */
  lastDayCount: number
  /** Ignores the filter on this field, so that the reply lists all its values. */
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
  /** 1 domestic, 2 overseas, 3 both. */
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
  /** The page number, sent in both fields. */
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
  /** Object key or URL. */
  imgOss?: string
  title?: string
  /** Market of the latest sale: 0 overseas, 1 domestic. */
  tradePosition?: number
  /** Yuan. */
  latestPrice?: number
  /** `latestPrice` in US dollars, for an overseas sale. */
  latestPriceRaw?: number
  /** Only the sign is meaningful. */
  priceDelta?: number
  /** Per cent, with sign. */
  priceDeltaPercent?: number
  /** Number of sales. */
  totalVolume?: number
  latestTradeDate?: string
}

/** A card with different domestic and overseas prices. */
export interface MarketOpportunityItem {
  id: number
  imgOss?: string
  title?: string
  /** Per cent. 0 or more: the domestic price is lower. */
  priceDiffPercent?: number
  /** Yuan, like `overseasPrice` and `priceDiff`. */
  localPrice?: number
  overseasPrice?: number
  overseasPriceUsd?: number
  priceDiff?: number
  /** Listings where the card can be bought: on eBay, or in an auction of this platform. */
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
  /** 1 daily values, 2 averages over 7 days, 3 averages over 30 days. */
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
  /** The page number, sent in both fields. */
  pageNumber: number
  page: number
  pageSize: number
  tradeScope: TradeScope
}

export interface TradeErrorReport {
  /** `tradeId` and `cardsetItemID` of the `SoldTradeRecord`. */
  tradeId?: string | number
  cardSetItemId?: number
  reason: string
}

export interface PlayerGroup {
  letter: string
  players: Player[]
}
