import { ref, watch } from 'vue'
import { readNumber } from '@/utils/query'
import { orderTabs } from './orderLists'

/** For a page of `OrderLists`: which tab is seen, and what is searched for in all of them. `asked`: the tab to start with. */
export function useOrderTabs(asked: unknown) {
  const start = readNumber(asked) ?? 0
  const current = ref(orderTabs[start] ? start : 0)

  // Other tabs take over what stands in the box, searched for or not.
  const typed = ref('')
  const keyword = ref('')
  const search = () => void (keyword.value = typed.value.trim())
  watch(current, search)

  return { current, typed, keyword, search }
}
