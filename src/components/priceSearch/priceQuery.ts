import { readNumber, readText } from '@/utils/query'
import { asNumber, asRecord, asText, readJson } from '@/platform/records'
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
  screeningData?: object | string
  /** The user is asked for a photo to search by. */
  isAiCheck?: boolean | string
  /** "1": for one in which a service outside the backend finds cards. */
  imgSearch?: number | string
}

const asGuide = asRecord({ sportId: asNumber, searchValue: asText })
const asCard = asRecord({ rc: Boolean, auto: Boolean, patch: Boolean, year: asText, brand: asText, player: asText, sportId: asNumber })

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
  const guide = query.pictorialGuide ? readJson(query.data, asGuide) : undefined
  const card = tab === undefined ? undefined : readJson(query.screeningData, asCard)
  const described = card && (card.player ?? '') + (card.patch ? ' patch' : '')
  return {
    tabs: isCatalogue ? [catalogueTab] : query.searchPrice === undefined ? undefined : tradeTabs,
    tab: isCatalogue ? 0 : (tab ?? 0),
    text: readText(query.keyword) || described || guide?.searchValue || (isCatalogue ? readText(query.searchValue) : ''),
    sportId: card?.sportId ?? guide?.sportId,
    wishes: card ? { rookie: card.rc, signed: card.auto, year: card.year ?? '', brand: card.brand ?? '' } : {},
    asksOutside: readText(query.imgSearch) === '1',
  }
}
