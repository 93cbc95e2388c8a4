/*
 * Joins a search box to a paged list: the box's search count is the list's query, and an empty
 * searched text keeps the list's condition false.
 */
import { onScopeDispose } from 'vue'
import { usePagedList } from '@/components/list/usePagedList'
import { useTabSearch } from '@/components/list/useTabSearch'
import { cardApi } from '@/serve/card'
import type { CardPriceItem } from '@/serve/home'
import { createDebounce } from '@/utils/timing'

/** Searches the catalogue by text. Debounced: of quick successive searches only the last is sent. */
export function useCatalogueSearch() {
  const box = useTabSearch()
  const search = createDebounce(box.search, 500)
  // A search still waiting out its 500 ms is cancelled when the scope ends.
  onScopeDispose(search.cancel)

  const list = usePagedList({
    query: () => box.searchCount,
    when: () => box.searched !== '',
    load: (pageNumber, pageSize, loadOptions) => cardApi.getSearchResult({ pageNumber, keyword: box.searched, pageSize }, loadOptions),
    // A short page still promises more; only an empty one ends the list.
    rows: (rows: CardPriceItem[]) => ({ rows, more: rows.length > 0 }),
    keyOf: ({ id = 0 }) => id,
  })
  return { box, list, search }
}
