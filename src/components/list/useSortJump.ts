import { nextTick, ref, watch } from 'vue'
import type { ScrolledRows } from './usePagedList'

/** Whoever sorts a list wants to see its first row, which may still lie below the screen: brings the bar over the rows to the top once they are here. */
export function useSortJump(bar: () => HTMLElement | null, list: () => Pick<ScrolledRows<unknown>, 'question'>, sort: () => unknown) {
  const isSorted = ref(false)
  watch(sort, () => (isSorted.value = true))
  watch(
    () => list().question,
    async () => {
      if (!isSorted.value) return
      isSorted.value = false
      await nextTick()
      bar()?.scrollIntoView()
    },
  )
}
