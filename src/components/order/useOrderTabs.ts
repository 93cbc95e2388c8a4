import { ref, watch } from 'vue'
import { useTabSearch } from '@/components/list/useTabSearch'
import { usePage } from '@/platform/pages'
import { readNumber } from '@/utils/query'
import { orderTabs } from './orderLists'

/** The selected tab and the search of a page with `OrderLists`. The tab survives a reload. */
export function useOrderTabs(filter?: { readonly applied: object }) {
  const { query, keep } = usePage<'/pages/my/myOrder/index'>()
  const start = readNumber(query.current) ?? 0
  const current = ref(orderTabs[start] ? start : 0)
  watch(current, (tab) => keep({ current: tab }))
  return { current, search: useTabSearch({ tab: current, filter }) }
}
