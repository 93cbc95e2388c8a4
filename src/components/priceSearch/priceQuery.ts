import { readJson, readNumber, readText } from '@/utils/query'
import { catalogueTab, tradeTabs, type PriceTab } from './priceTabs'
import type { TradeWishes } from './tradeFilter'

/** With what a search for prices can be opened. */
export interface PriceQuery {
  /** Searched for at once. */
  keyword?: string
  /** The first tab to show. */
  tabActiveIndex?: number | string
  /** true: sales alone. Anything else: cards of the catalogue alone; `searchValue` is searched for. */
  searchPrice?: boolean | string
  searchValue?: string
  /** Cards of the catalogue alone, those of one sport. */
  pictorialGuide?: boolean | string
  data?: { sportId?: number; searchValue?: string } | string
  /** With `tabActiveIndex`: sales of a card that is described. */
  screeningData?: CardWishes | string
  /** The user is asked for a photo to search by. */
  isAiCheck?: boolean | string
  /** "1": for one in which a service outside the backend finds cards. */
  imgSearch?: number | string
}

interface CardWishes {
  rc?: unknown
  auto?: unknown
  patch?: unknown
  year?: unknown
  brand?: unknown
  player?: unknown
  sportId?: unknown
}

export interface PriceStart {
  /** Nothing where the page decides. */
  tabs?: readonly PriceTab[]
  tab: number
  text: string
  sportId?: number
  wishes: Partial<TradeWishes>
  asksOutside: boolean
}

export function readPriceQuery(query: PriceQuery): PriceStart {
  const isCatalogue = Boolean(query.pictorialGuide) || (query.searchPrice !== undefined && readText(query.searchPrice) !== 'true')
  const tab = readNumber(query.tabActiveIndex)
  const guide = (query.pictorialGuide && readJson<{ sportId?: unknown; searchValue?: unknown } | null>(query.data)) || {}
  const card = (tab !== undefined && readJson<CardWishes | null>(query.screeningData)) || undefined
  const described = card && readText(card.player) + (card.patch ? ' patch' : '')
  return {
    tabs: isCatalogue ? [catalogueTab] : query.searchPrice === undefined ? undefined : tradeTabs,
    tab: isCatalogue ? 0 : (tab ?? 0),
    text: readText(query.keyword) || described || readText(guide.searchValue) || (isCatalogue ? readText(query.searchValue) : ''),
    sportId: readNumber(card?.sportId ?? guide.sportId),
    wishes: card ? { rookie: Boolean(card.rc), signed: Boolean(card.auto), year: readText(card.year), brand: readText(card.brand) } : {},
    asksOutside: readText(query.imgSearch) === '1',
  }
}
