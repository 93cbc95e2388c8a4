import { computed, reactive, ref, watch } from 'vue'
import type { ListSort } from '@/components/list/listSort'
import { useTabSearch } from '@/components/list/useTabSearch'
import type { PriceStart } from './priceQuery'
import { createTradeFilter, filterWords } from './tradeFilter'

/** A search for card prices by words. Starts with the words in `start`, if any, and ends when the user clears the box. */
export function usePriceSearch(start: Partial<PriceStart> = {}) {
  const tab = ref(start.tab ?? 0)
  const filter = createTradeFilter()
  const words = useTabSearch({ tab, filter })
  const sort = ref<ListSort<'price' | 'sold_date'> | undefined>({ key: 'sold_date', up: false })
  const isIdle = ref(true)

  const keyword = computed(() => words.searched + filterWords(filter.applied))
  /** False after the first text search. */
  const usesExternalSearch = ref(start.usesExternalSearch ?? false)
  watch(
    () => words.searchCount,
    () => {
      isIdle.value = keyword.value === ''
      if (!isIdle.value) usesExternalSearch.value = false
    },
    { flush: 'sync' },
  )

  words.text = start.text ?? ''
  Object.assign(filter.draft, start.criteria)
  filter.apply()

  return reactive({
    tab,
    filter,
    words,
    sort,
    sportId: start.sportId,
    /** The search text plus the filter's search words. */
    keyword,
    isIdle,
    usesExternalSearch,
    /** Searches for a text with the current filter. */
    searchFor(text: string) {
      words.text = text
      words.search()
    },
    /** Clears the search text and hides the results. */
    leave() {
      words.text = ''
      isIdle.value = true
    },
  })
}

export type PriceSearch = ReturnType<typeof usePriceSearch>
