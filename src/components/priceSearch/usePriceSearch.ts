import { computed, reactive, ref, watch } from 'vue'
import type { ListSort } from '@/components/list/listSort'
import { useTabSearch } from '@/components/list/useTabSearch'
import type { PriceStart } from './priceQuery'
import { createTradeFilter, wordsOf } from './tradeFilter'

/** What cards were sold for, by words: at first by those of `start`, if it has any. An emptied box ends it. */
export function usePriceSearch(start: Partial<PriceStart> = {}) {
  const tab = ref(start.tab ?? 0)
  const filter = createTradeFilter()
  const words = useTabSearch({ tab, filter })
  const sort = ref<ListSort<'price' | 'sold_date'> | undefined>({ key: 'sold_date', up: false })
  const isIdle = ref(true)

  const keyword = computed(() => words.searched + wordsOf(filter.applied))
  /** Until there are words. */
  const asksOutside = ref(start.asksOutside ?? false)
  watch(
    () => words.asked,
    () => {
      isIdle.value = keyword.value === ''
      if (!isIdle.value) asksOutside.value = false
    },
    { flush: 'sync' },
  )

  words.text = start.text ?? ''
  Object.assign(filter.draft, start.wishes)
  filter.apply()

  return reactive({
    tab,
    filter,
    words,
    sort,
    sportId: start.sportId,
    /** With what the filter looks for in titles. */
    keyword,
    isIdle,
    asksOutside,
    /** Searches for this text, by the filter as it stands. */
    searchFor(text: string) {
      words.text = text
      words.search()
    },
    /** What was found goes with its words. */
    leave() {
      words.text = ''
      isIdle.value = true
    },
  })
}

export type PriceSearch = ReturnType<typeof usePriceSearch>
