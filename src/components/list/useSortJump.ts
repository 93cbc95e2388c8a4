import { nextTick, ref, watch } from 'vue'
import type { ScrolledRows } from './usePagedList'

/**
 * After the user has sorted a list, scrolls the bar above the rows to the top once the new rows are loaded. Otherwise the first row might
 * be below the screen.
 */
export function useSortJump(bar: () => HTMLElement | null, list: () => Pick<ScrolledRows<unknown>, 'queryId'>, sort: () => unknown) {
  const isSorted = ref(false)
  watch(sort, () => (isSorted.value = true))
  watch(
    () => list().queryId,
    async () => {
      if (!isSorted.value) return
      isSorted.value = false
      await nextTick()
      bar()?.scrollIntoView()
    },
  )
}
