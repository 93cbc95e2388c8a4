/*
 * Exercises `createSelection` on a reactive list that starts with four orders, where paid orders
 * can't be selected. Each test builds its own selection with `setUp`, changes it through taps,
 * `toggleAll`, new rows or the selection mode, and then compares the keys, the count or the state
 * that the selection computes.
 */
import { shallowRef } from 'vue'
import { expect, test, vi } from 'vitest'
import { createSelection } from './useSelection'

interface Order {
  id: number
  isPaid?: boolean
}

const orders = (...ids: number[]): Order[] => ids.map((id) => ({ id }))

/**
 * `options` is spread last, so a test can replace the defaults. `tap` passes a fresh object with
 * only the id, so rows are matched by key and not by identity.
 */
function setUp(options: Partial<Parameters<typeof createSelection<Order>>[0]> = {}) {
  const rows = shallowRef(orders(1, 2, 3, 4))
  const selection = createSelection<Order>({ rows: () => rows.value, keyOf: ({ id }) => id, allows: ({ isPaid }) => !isPaid, ...options })
  const tap = (...ids: number[]) => ids.forEach((id) => selection.toggle({ id }))
  return { rows, selection, tap, ids: () => selection.rows.map(({ id }) => id) }
}

test('"select all" selects the allowed rows from the top, up to the limit, and another row is refused', () => {
  const refused = vi.fn<() => void>()
  const { rows, selection, tap, ids } = setUp({ maxCount: 2, onLimit: refused })
  rows.value = [{ id: 1, isPaid: true }, ...orders(2, 3, 4)]
  tap(4)
  expect(selection.state).toBe('some')
  // From 'some' and without `allClears`, this fills the selection instead of clearing it: 2, 3 and
  // 4 are allowed, and the first two replace row 4.
  selection.toggleAll()
  expect([ids(), selection.state]).toEqual([[2, 3], 'all'])
  tap(4)
  expect([ids(), refused.mock.calls.length]).toEqual([[2, 3], 1])
  tap(3)
  expect([ids(), selection.state]).toEqual([[2], 'some'])
  selection.toggleAll()
  selection.toggleAll()
  expect([ids(), selection.state]).toEqual([[], 'none'])
})

test('with a limit of one, a tap replaces the selected row', () => {
  const { tap, ids } = setUp({ maxCount: 1 })
  tap(1, 2)
  expect(ids()).toEqual([2])
  tap(2)
  expect(ids()).toEqual([])
})

test('rows that are no longer allowed are deselected, and so are removed ones without keepsRemoved', () => {
  for (const [keepsRemoved, expected] of [
    [false, [3]],
    [true, [4, 3]],
  ] as const) {
    const { rows, tap, ids } = setUp({ keepsRemoved })
    tap(4, 3, 1)
    // Row 1 is now paid, so it drops out in both cases. Row 4 is gone from the list; if it is
    // kept, it still comes first, because it was tapped first.
    rows.value = [{ id: 1, isPaid: true }, ...orders(2, 3)]
    expect(ids()).toEqual(expected)
  }
})

test('rows that load after "select all" are not selected; with allClears another tap clears the selection', () => {
  const { rows, selection, ids } = setUp({ allClears: true })
  selection.toggleAll()
  rows.value = orders(1, 2, 3, 4, 5)
  expect([selection.count, selection.state]).toEqual([4, 'some'])
  selection.toggleAll()
  expect(ids()).toEqual([])
})

test('entering and leaving the selection mode clear the selection', () => {
  const { selection, tap } = setUp()
  tap(1)
  selection.on = true
  expect(selection.count).toBe(0)
  tap(2)
  selection.on = false
  expect([selection.on, selection.count]).toEqual([false, 0])
})
