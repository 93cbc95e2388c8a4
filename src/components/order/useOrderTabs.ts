import { ref } from 'vue'
import { useTabSearch } from '@/components/list/useTabSearch'
import { readNumber } from '@/utils/query'
import { orderTabs } from './orderLists'

/** For a page of `OrderLists`: which tab is seen, and what is searched for in all of them. `asked`: the tab to start with. */
export function useOrderTabs(asked: unknown, filter?: { readonly applied: object }) {
  const start = readNumber(asked) ?? 0
  const current = ref(orderTabs[start] ? start : 0)
  return { current, search: useTabSearch({ tab: current, filter }) }
}
