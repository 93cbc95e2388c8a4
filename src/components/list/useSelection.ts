import { computed, ref, shallowRef, toRef, toValue, type MaybeRefOrGetter } from 'vue'
import { closeOnBack } from '@/components/overlay/closeOnBack'
import type { RowKey } from './usePagedList'

interface SelectionOptions<Row> {
  /** Those of the list, as it stands. */
  rows: () => readonly Row[]
  keyOf: (row: Row) => RowKey
  /** Which of them can be chosen; without a rule all. */
  allows?: (row: Row) => boolean
  /** At most so many; where it is one, the next choice takes its place. */
  most?: MaybeRefOrGetter<number>
  /** A tap chooses one in place of another, while "all" still takes them all. */
  oneByOne?: () => boolean
  /** One more was wanted than `most`. */
  refused?: () => void
  /** What a search or a refresh takes out of the list stays chosen. */
  keepsGone?: boolean
  /** "All" takes away what is chosen, also when that is only a part. */
  allClears?: boolean
}

/** Which rows of a list are chosen. */
export function createSelection<Row extends object>({
  rows,
  keyOf,
  allows = () => true,
  most = Infinity,
  oneByOne = () => false,
  refused,
  keepsGone = false,
  allClears = false,
}: SelectionOptions<Row>) {
  const isOn = ref(false)
  const picked = shallowRef<ReadonlyMap<RowKey, Row>>(new Map())
  const present = computed(() => new Map(rows().map((row) => [keyOf(row), row])))
  const allowed = computed(() => rows().filter(allows))

  // Asked anew each time: a row that was chosen may have been paid, sold or taken away meanwhile.
  const chosen = computed(() => {
    const found = new Map<RowKey, Row>()
    for (const [key, known] of picked.value) {
      const row = present.value.get(key) ?? (keepsGone ? known : undefined)
      if (row && allows(row)) found.set(key, row)
    }
    return found
  })
  const state = computed(() => {
    if (chosen.value.size === 0) return 'none'
    const here = allowed.value.filter((row) => chosen.value.has(keyOf(row))).length
    return here >= Math.min(toValue(most), allowed.value.length) ? 'all' : 'some'
  })

  const choose = (list: readonly Row[]) => void (picked.value = new Map(list.map((row) => [keyOf(row), row])))

  return {
    /** The list is in its selection mode. Entering and leaving it forget what was chosen. */
    get on() {
      return isOn.value
    },
    set on(value) {
      choose([])
      isOn.value = value
    },
    /** In the order in which they were chosen. */
    get rows() {
      return [...chosen.value.values()]
    },
    get count() {
      return chosen.value.size
    },
    /** How much of what can be chosen is chosen. */
    get state() {
      return state.value
    },
    allows,
    has: (row: Row) => chosen.value.has(keyOf(row)),
    toggle(row: Row) {
      const others = [...chosen.value.values()].filter((other) => keyOf(other) !== keyOf(row))
      if (others.length < chosen.value.size) choose(others)
      else if (toValue(most) === 1 || oneByOne()) choose([row])
      else if (chosen.value.size >= toValue(most)) refused?.()
      else if (allows(row)) choose([...others, row])
    },
    /** All that can be chosen, from the top of the list; or none. */
    toggleAll() {
      const clears = state.value === 'all' || (allClears && state.value === 'some')
      choose(clears ? [] : allowed.value.slice(0, toValue(most)))
    },
    clear: () => choose([]),
  }
}

export type Selection<Row extends object> = ReturnType<typeof createSelection<Row>>

/** For a page: "back" leaves the selection mode first. */
export function useSelection<Row extends object>(options: SelectionOptions<Row>): Selection<Row> {
  const selection = createSelection(options)
  closeOnBack(toRef(selection, 'on'))
  return selection
}
