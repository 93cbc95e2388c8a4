/*
 * Turns a tab number and the user's criteria into the body of an offer search. The tab decides the
 * order status, the sort and whether tags count, while the card choices apply to all tabs. Tab
 * numbers are positions in `marketTabs`, so reordering that list means changing `preferenceTab`,
 * `soldTab` and the list in `orderOf` too.
 */
import type { PreferenceSort } from '@/components/preference/sorts'
import type { CardChoices } from '@/components/search/choices'
import { offerFields } from '@/components/search/searchFields'
import type { OfferSearchBody } from '@/serve/order'
import { OfferPhase } from '@/serve/records/quotation'
import type { PreferenceTag } from '@/serve/user'

export const marketTabs = ['报价最多', '您的偏好', '即将结束', '最新上架', '报价售出'].map((name) => ({ name }))

/** The tab that uses the user's tags and sort. */
export const preferenceTab = 1
export const soldTab = 4

export interface MarketCriteria {
  text: string
  choices: CardChoices
  tags: readonly PreferenceTag[]
  sort: PreferenceSort
}

type Order = Pick<OfferSearchBody, 'sortType' | 'ascSort'>

const sorts: Record<PreferenceSort, Order> = {
  最新上架: { sortType: 'create_at', ascSort: 'desc' },
  最快结束: { sortType: 'expiration_at', ascSort: 'asc' },
  价格低到高: { sortType: 'rmb_price', ascSort: 'asc' },
  价格高到低: { sortType: 'rmb_price', ascSort: 'desc' },
  出价最多: { sortType: 'bid_cnt', ascSort: 'desc' },
}

/**
 * Indexed by tab: only the second entry follows the user's sort. Tab 4 lies past the end of the
 * list, so `?? {}` leaves both sort fields out.
 */
const orderOf = (tab: number, sort: PreferenceSort): Order => [sorts.出价最多, sorts[sort], sorts.最快结束, sorts.最新上架][tab] ?? {}

function keywordsOf(tab: number, { text, tags }: MarketCriteria): string[] {
  const names = tab === preferenceTab ? tags.filter(({ checked }) => checked).map(({ name }) => name) : []
  // Each tag becomes a keyword of its own, prefixed by the text if there is one. With no checked
  // tags, the text alone is searched.
  if (names.length > 0) return names.map((name) => (text ? `${text} ${name}` : name))
  return text ? [text] : []
}

/** The request of a tab, without its page number. */
export function marketSearch(tab: number, criteria: MarketCriteria): Omit<OfferSearchBody, 'page' | 'pageSize'> {
  const keyword = keywordsOf(tab, criteria)
  return {
    orderStatus: tab === soldTab ? OfferPhase.sold : OfferPhase.open,
    ...orderOf(tab, criteria.sort),
    ...(keyword.length > 0 && { keyword }),
    ...offerFields(criteria.choices),
  }
}
