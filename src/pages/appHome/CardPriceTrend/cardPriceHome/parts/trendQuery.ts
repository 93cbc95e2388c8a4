/*
 * Translates the choices on the price trend page into four requests (index, facets, card list and
 * market opportunities), and the replies into filter options and chart values. `filtersOf` is the
 * shared core: each request spreads its result and adds its own market, period, sort or price
 * fields, so the index and the lists describe the same cards. Nothing is stored here. The caller
 * keeps the choices, and passes the previous options back into `readFacets`.
 */
import { changeSince } from '@/components/chart/change'
import type { Option } from '@/components/form/OptionSheet.vue'
import type { ListSort } from '@/components/list/listSort'
import type {
  ChecklistFacetQuery,
  ChecklistFacets,
  ChecklistFilters,
  ChecklistListQuery,
  MarketOpportunityQuery,
  PriceIndexPoint,
  PriceIndexQuery,
  Sport,
  TradeScope,
} from '@/serve/cabinet'
import { firstName } from '@/utils/text'

interface MarketChoice {
  name: string
  marketType: number
  /** The field of an index point that holds this market's value. */
  field: 'global' | 'domestic' | 'overseas'
}

/**
 * A market is sent in two forms: `cardQuery` sends the key as `tradeScope`, `indexQuery` sends the
 * number. "cn" is thus 1 for the index.
 */
export const markets: Record<TradeScope, MarketChoice> = {
  global: { name: '全球', marketType: 3, field: 'global' },
  cn: { name: '国内', marketType: 1, field: 'domestic' },
  overseas: { name: '国外', marketType: 2, field: 'overseas' },
}

type TimeScope = ChecklistListQuery['timeScope']

/**
 * Two forms here as well: the lists get the key as `timeScope`, the index and facets get `days` as
 * `lastDayCount`, with -1 for all time.
 */
export const periods: Record<TimeScope, { name: string; days: number }> = {
  week: { name: '最近一周', days: 7 },
  month: { name: '近一月', days: 30 },
  quarter: { name: '近三月', days: 90 },
  half: { name: '近半年', days: 180 },
  year: { name: '近一年', days: 365 },
  '2year': { name: '近两年', days: 730 },
  all: { name: '全部', days: -1 },
}

/**
 * The first items are also the request's field names. `as const` keeps them literal, so that
 * `Feature` is a union of the three and not just `string`.
 */
export const features = [
  ['rc', '新秀'],
  ['auto', '签名'],
  ['patch', '实物'],
] as const
export type Feature = (typeof features)[number][0]

/** Filters whose values are offered by the backend. */
export type FacetName = 'brand' | 'year' | 'setName' | 'cardNum' | 'printNum'

/** An empty text means no filter. */
interface TrendFilters extends Record<FacetName, string> {
  player?: { id: number; label: string; name: string }
  features: readonly Feature[]
}

export interface TrendChoices extends TrendFilters {
  sport?: Sport
  market: TradeScope
  period: TimeScope
}

/**
 * `player` is listed although undefined: the caller merges this object with `Object.assign`, which
 * clears a chosen player only if the key exists. Market and period are absent, so they survive a
 * change of sport.
 */
export const noFilters = (): TrendFilters => ({
  player: undefined,
  brand: '',
  year: '',
  setName: '',
  cardNum: '',
  printNum: '',
  features: [],
})

/** An explicit choice that filters nothing. */
const everything = 'all'
/** Cards without a print run. */
const unnumbered = 'none'

const all: Option = [everything, '全部']
/**
 * These stand before the backend's values, and remain when it sends none.
 */
const fixedOptions: Partial<Record<FacetName, readonly Option[]>> = { cardNum: [all], printNum: [all, [unnumbered, '无']] }

/**
 * Looks only among the facet's own fixed options: "none" becomes "无" for `printNum`, but a brand
 * of that name stays as it is.
 */
export const nameOf = (facet: FacetName, value: string) => fixedOptions[facet]?.find(([known]) => known === value)?.[1] ?? value

type FacetOptions = Record<FacetName, readonly Option[]>
export const noOptions = (): FacetOptions => ({
  brand: [],
  year: [],
  setName: [],
  cardNum: fixedOptions.cardNum ?? [],
  printNum: fixedOptions.printNum ?? [],
})

/**
 * Compares digits as numbers: 9, 12, 100. A plain text sort would put 100 first.
 */
const byNumber = new Intl.Collator('en', { numeric: true }).compare

/** Drops empty values. Brands, years and series keep their previous options when the response has none. */
export function readFacets({ brands, years, setNames, cardNums, printNums }: ChecklistFacets, before: FacetOptions): FacetOptions {
  // An empty text falls through to `[]`, which `flatMap` removes. The number 0 becomes the text
  // "0" first, so it is kept.
  const textsOf = (facets: ChecklistFacets['brands']) => (facets ?? []).flatMap(({ key = '' }) => String(key) || [])
  const options = (texts: string[], known: readonly Option[] = []) => [...known, ...texts.map((text): Option => [text, text])]
  const orBefore = (name: FacetName, texts: string[]) => (texts.length > 0 ? options(texts) : before[name])
  // Years run from new to old. Card numbers and print runs don't use `orBefore`: an empty reply
  // leaves just their fixed options. The print run 0 is dropped because the fixed option "none"
  // already covers it.
  return {
    brand: orBefore('brand', textsOf(brands)),
    year: orBefore('year', textsOf(years).sort(byNumber).reverse()),
    setName: orBefore('setName', textsOf(setNames)),
    cardNum: options(textsOf(cardNums).sort(byNumber), fixedOptions.cardNum),
    printNum: options(
      textsOf(printNums)
        .filter((text) => text !== '0')
        .sort(byNumber),
      fixedOptions.printNum,
    ),
  }
}

export function filtersOf({
  sport,
  features: ticked,
  player,
  brand,
  year,
  setName,
  cardNum,
  printNum,
}: TrendFilters & { sport?: Sport }): ChecklistFilters {
  // Spreading an empty text, false or undefined adds no field, so an unset filter is absent from
  // the request rather than sent empty. "all" is dropped the same way. For `printNum`, "none" must
  // be tested before the conversion, since `Number('none')` is NaN: "none" sends 0, "75" sends 75.
  return {
    ...(sport && { sportId: sport.id }),
    ...Object.fromEntries(ticked.map((feature) => [feature, 1])),
    ...(player && { player: player.name }),
    ...(brand && { brand }),
    ...(year && { year }),
    ...(setName && { setName }),
    ...(cardNum && cardNum !== everything && { cardNum }),
    ...(printNum && printNum !== everything && { printNum: printNum === unnumbered ? 0 : Number(printNum) }),
  }
}

/** The backend's names of the facets that it can leave out of the filter while counting values. */
export const excludableFields = { brand: 'brand', year: 'year', setName: 'set_name', cardNum: undefined, printNum: undefined } as const

/** `chosen`: the facet that was changed last. Its other values remain on offer. */
export function facetQuery(choices: TrendChoices, chosen?: FacetName): ChecklistFacetQuery {
  // After a change of `setName` this is "set_name". For `cardNum` and `printNum` it is undefined,
  // and the request then has no such field.
  const aggExcludeField = chosen && excludableFields[chosen]
  return { ...filtersOf(choices), lastDayCount: periods[choices.period].days, ...(aggExcludeField && { aggExcludeField }) }
}

export const indexQuery = (choices: TrendChoices): PriceIndexQuery => ({
  ...filtersOf(choices),
  marketType: markets[choices.market].marketType,
  lastDayCount: periods[choices.period].days,
})

/**
 * The caller adds the page fields for each load, and uses the same query without them to describe
 * what the list shows.
 */
type Unpaged<Query> = Omit<Query, 'pageNumber' | 'page' | 'pageSize'>
type SortField<Query extends { sortField?: string }> = NonNullable<Query['sortField']>
export type CardSort = ListSort<SortField<ChecklistListQuery>>
export type OpportunitySort = ListSort<SortField<MarketOpportunityQuery>>

/**
 * Without a sort this is undefined, which spreads to nothing, so neither field is sent.
 */
const sortFields = <Key extends string>(sort: ListSort<Key> | undefined) =>
  sort && { sortField: sort.key, orderType: sort.up ? ('asc' as const) : ('desc' as const) }

/** `prices` as typed, in yuan. */
export const cardQuery = (
  choices: TrendChoices,
  sort: CardSort | undefined,
  prices: { lowest: string; highest: string },
): Unpaged<ChecklistListQuery> => ({
  ...filtersOf(choices),
  tradeScope: choices.market,
  timeScope: choices.period,
  ...sortFields(sort),
  ...(Number(prices.lowest) > 0 && { minPrice: Number(prices.lowest) }),
  ...(Number(prices.highest) > 0 && { maxPrice: Number(prices.highest) }),
})

/**
 * Unlike `cardQuery`, it takes no market and no price range.
 */
export const opportunityQuery = (choices: TrendChoices, sort: OpportunitySort | undefined): Unpaged<MarketOpportunityQuery> => ({
  ...filtersOf(choices),
  timeScope: choices.period,
  ...sortFields(sort),
})

/** The title of the index: all chosen filters in one line. */
export function titleOf(choices: TrendChoices): string {
  const { sport, player, features: ticked } = choices
  // "all" and "none" are shown by their names; unset facets give empty texts, which are dropped
  // below.
  const facets = (['brand', 'year', 'setName', 'cardNum', 'printNum'] as const).map((name) => nameOf(name, choices[name]))
  // Goes through `features`, not `ticked`, so the marks keep one order however they were ticked.
  const marks = features.flatMap(([feature, name]) => (ticked.includes(feature) ? name : []))
  // Only a sport and the print run "none" give "篮球 无 卡价走势". Removing blank words before joining
  // avoids double spaces.
  return [sport && firstName(sport.name), player?.label, ...facets, ...marks, '卡价走势'].flatMap((word) => word?.trim() || []).join(' ')
}

/** Skips points without a date. */
export function readIndex(points: readonly PriceIndexPoint[] | null | undefined, market: TradeScope) {
  // Filtering once, before both lists are made, keeps each date at the same index as its value. A
  // point without a value for this market stays in as 0.
  const dated = (points ?? []).filter(({ date }) => date)
  return { dates: dated.map(({ date }) => date), values: dated.map((point) => point[markets[market].field] ?? 0) }
}

/** The value at a point, and its change in percent since the first point, which has none itself. */
export const headlineOf = (values: readonly number[], at: number) => ({
  figure: values[at] ?? 0,
  change: at > 0 ? changeSince(values[0] ?? 0, values[at] ?? 0) : undefined,
})

/** Basketball and soccer only, when the configuration says so; else the first five sports. */
export const shownSports = (sports: readonly Sport[], isOnlyTwo: boolean) =>
  isOnlyTwo ? sports.filter(({ ename }) => ename === 'Basketball' || ename === 'Soccer') : sports.slice(0, 5)
