import { computed, ref, shallowRef, toRef, toValue, type MaybeRefOrGetter } from 'vue'
import { closeOnBack } from '@/components/overlay/closeOnBack'
import type { RowKey } from './usePagedList'

interface SelectionOptions<Row> {
  /** The current rows of the list. */
  rows: () => readonly Row[]
  keyOf: (row: Row) => RowKey
  /** Whether a row can be selected; by default all can. */
  allows?: (row: Row) => boolean
  /** Maximum number of selected rows. With 1, a tap replaces the selected row. */
  maxCount?: MaybeRefOrGetter<number>
  /** When true, a tap replaces the selection, but "select all" still selects all rows. */
  oneByOne?: () => boolean
  /** Called when the user tries to select more than `maxCount` rows. */
  onLimit?: () => void
  /** Rows stay selected when a search or a refresh removes them from the list. */
  keepsRemoved?: boolean
  /** "Select all" clears the selection, even a partial one. */
  allClears?: boolean
}

/** The selected rows of a list. */
export function createSelection<Row extends object>({
  rows,
  keyOf,
  allows = () => true,
  maxCount = Infinity,
  oneByOne = () => false,
  onLimit,
  keepsRemoved = false,
  allClears = false,
}: SelectionOptions<Row>) {
  const isOn = ref(false)
  const picked = shallowRef<ReadonlyMap<RowKey, Row>>(new Map())
  const present = computed(() => new Map(rows().map((row) => [keyOf(row), row])))
  const allowed = computed(() => rows().filter(allows))

  // Checked each time: a selected row may have been paid, sold or removed meanwhile.
  const chosen = computed(() => {
    const found = new Map<RowKey, Row>()
    for (const [key, known] of picked.value) {
      const row = present.value.get(key) ?? (keepsRemoved ? known : undefined)
      if (row && allows(row)) found.set(key, row)
    }
    return found
  })
  const state = computed(() => {
    if (chosen.value.size === 0) return 'none'
    const here = allowed.value.filter((row) => chosen.value.has(keyOf(row))).length
    return here >= Math.min(toValue(maxCount), allowed.value.length) ? 'all' : 'some'
  })

  const choose = (list: readonly Row[]) => void (picked.value = new Map(list.map((row) => [keyOf(row), row])))

  return {
    /** The selection mode. Entering and leaving it clear the selection. */
    get on() {
      return isOn.value
    },
    set on(value) {
      choose([])
      isOn.value = value
    },
    /** In the order of selection. */
    get rows() {
      return [...chosen.value.values()]
    },
    get count() {
      return chosen.value.size
    },
    /** Whether none, some or all of the selectable rows are selected. */
    get state() {
      return state.value
    },
    allows,
    has: (row: Row) => chosen.value.has(keyOf(row)),
    toggle(row: Row) {
      const others = [...chosen.value.values()].filter((other) => keyOf(other) !== keyOf(row))
      if (others.length < chosen.value.size) choose(others)
      else if (toValue(maxCount) === 1 || oneByOne()) choose([row])
      else if (chosen.value.size >= toValue(maxCount)) onLimit?.()
      else if (allows(row)) choose([...others, row])
    },
    /** Selects all selectable rows from the top of the list, or none. */
    toggleAll() {
      const clears = state.value === 'all' || (allClears && state.value === 'some')
      choose(clears ? [] : allowed.value.slice(0, toValue(maxCount)))
    },
    clear: () => choose([]),
  }
}

export type Selection<Row extends object> = ReturnType<typeof createSelection<Row>>

/** Selection on a page. Going back first leaves the selection mode. */
export function useSelection<Row extends object>(options: SelectionOptions<Row>): Selection<Row> {
  const selection = createSelection(options)
  closeOnBack(toRef(selection, 'on'))
  return selection
}
