import { shallowReactive } from 'vue'
import type { RowKey } from './usePagedList'

interface TicksOptions<Row> {
  rows: () => readonly Row[]
  keyOf: (row: Row) => RowKey
  /** Whether a row is selected at first. */
  isInitiallyOn: (row: Row) => boolean
}

/** Selection in which some rows are selected at first. Lists what the user has added and removed. Can be used like a `Selection`. */
export function createTicks<Row extends object>({ rows, keyOf, isInitiallyOn }: TicksOptions<Row>) {
  const changed = shallowReactive(new Map<RowKey, { row: Row; isOn: boolean }>())
  const has = (row: Row) => changed.get(keyOf(row))?.isOn ?? isInitiallyOn(row)
  const changedTo = (on: boolean) => [...changed.values()].flatMap(({ row, isOn }) => (isOn === on ? row : []))
  /** Changed rows that a search has removed from the list. They still count. */
  function removedRows() {
    const present = new Set(rows().map(keyOf))
    return [...changed.values()].flatMap(({ row }) => (present.has(keyOf(row)) ? [] : row))
  }

  return {
    on: true,
    has,
    toggle(row: Row) {
      const isOn = !has(row)
      if (isOn === isInitiallyOn(row)) changed.delete(keyOf(row))
      else changed.set(keyOf(row), { row, isOn })
    },
    get rows() {
      return [...rows(), ...removedRows()].filter(has)
    },
    get added() {
      return changedTo(true)
    },
    get removed() {
      return changedTo(false)
    },
  }
}
