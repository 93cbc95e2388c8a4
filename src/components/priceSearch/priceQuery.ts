import { readNumber, readText } from '@/utils/query'
import { asNumber, asRecord, asText, readJson } from '@/platform/records'
import { catalogueTab, tradeTabs, type PriceTab } from './priceTabs'
import type { TradeCriteria } from './tradeFilter'

/** The query of a price search page. */
export interface PriceQuery {
  /** The search text. */
  keyword?: string
  /** Index of the first tab. */
  tabActiveIndex?: number | string
  /** true: only sales. Any other value: only catalogue cards, searched by `searchValue`. */
  searchPrice?: boolean | string
  searchValue?: string
  /** Only catalogue cards; `data` can limit them to a sport. */
  pictorialGuide?: boolean | string
  data?: { sportId?: number; searchValue?: string } | string
  /** A card description to search sales by. Needs `tabActiveIndex`. */
  screeningData?: object | string
  /** Asks for a photo to search by. */
  isAiCheck?: boolean | string
  /** "1": searches by photo with an external service. */
  imgSearch?: number | string
}

const asGuide = asRecord({ sportId: asNumber, searchValue: asText })
const asCard = asRecord({ rc: Boolean, auto: Boolean, patch: Boolean, year: asText, brand: asText, player: asText, sportId: asNumber })

export interface PriceStart {
  /** Undefined when the page decides. */
  tabs?: readonly PriceTab[]
  tab: number
  text: string
  sportId?: number
  criteria: Partial<TradeCriteria>
  usesExternalSearch: boolean
}

export function readPriceQuery(query: PriceQuery): PriceStart {
  const isCatalogue = Boolean(query.pictorialGuide) || (query.searchPrice !== undefined && readText(query.searchPrice) !== 'true')
  const tab = readNumber(query.tabActiveIndex)
  const guide = query.pictorialGuide ? readJson(query.data, asGuide) : undefined
  const card = tab === undefined ? undefined : readJson(query.screeningData, asCard)
  const described = card && (card.player ?? '') + (card.patch ? ' patch' : '')
  return {
    tabs: isCatalogue ? [catalogueTab] : query.searchPrice === undefined ? undefined : tradeTabs,
    tab: isCatalogue ? 0 : (tab ?? 0),
    text: readText(query.keyword) || described || guide?.searchValue || (isCatalogue ? readText(query.searchValue) : ''),
    sportId: card?.sportId ?? guide?.sportId,
    criteria: card ? { rookie: card.rc, signed: card.auto, year: card.year ?? '', brand: card.brand ?? '' } : {},
    usesExternalSearch: readText(query.imgSearch) === '1',
  }
}
