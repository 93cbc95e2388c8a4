import { watch } from 'vue'
import type { PriceQuery } from './priceQuery'
import type { PriceSearch } from './usePriceSearch'

/**
 * Keeps the search text and tab in the page's query, so that a reload repeats the search. `isShown`: the page shows the results of a
 * text search.
 */
export function keepSearch(keep: (values: Partial<PriceQuery>) => void, search: PriceSearch, isShown: () => boolean) {
  watch(
    () => [!search.isIdle && isShown() ? search.words.searched : '', search.tab] as const,
    ([keyword, tab]) => keep({ keyword: keyword || undefined, tabActiveIndex: tab }),
  )
}
