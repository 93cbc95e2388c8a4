import { computed } from 'vue'
import type { ListState, PagedRows, RowKey } from './usePagedList'

interface WholeList<Row> {
  rows(): readonly Row[]
  keyOf(row: Row): RowKey
  /** State while there are no rows. */
  state(): ListState
  refresh(): Promise<boolean>
}

/** Makes a complete array of rows usable in a `PagedList`. Follows reactive changes of the rows. */
export function wholeList<Row extends object>({ rows, keyOf, state, refresh }: WholeList<Row>): PagedRows<Row> {
  const all = computed(rows)
  const keys = computed(() => all.value.map((row) => keyOf(row)))
  const change = () => undefined
  return {
    get rows() {
      return all.value
    },
    get keys() {
      return keys.value
    },
    get state() {
      return all.value.length > 0 ? 'end' : state()
    },
    outdated: false,
    reload: refresh,
    refresh,
    loadMore: refresh,
    clear: change,
    update: change,
    remove: change,
  }
}
