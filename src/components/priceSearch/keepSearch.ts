import { watch } from 'vue'
import type { PriceQuery } from './priceQuery'
import type { PriceSearch } from './usePriceSearch'

/** A reload searches for the same again. `keep` is the page's; `isShown`: what stands there was found by words. */
export function keepSearch(keep: (values: Partial<PriceQuery>) => void, search: PriceSearch, isShown: () => boolean) {
  watch(
    () => [!search.isIdle && isShown() ? search.words.searched : '', search.tab] as const,
    ([keyword, tab]) => keep({ keyword: keyword || undefined, tabActiveIndex: tab }),
  )
}
