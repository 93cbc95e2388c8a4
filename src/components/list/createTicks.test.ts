/*
 * Toggles rows of a `createTicks` selection and compares what it lists as selected, added and
 * removed.
 */
import { expect, test } from 'vitest'
import { reactive, shallowRef } from 'vue'
import { createTicks } from './createTicks'

test('a row that is toggled twice counts as unchanged', () => {
  const rows = reactive([
    { id: 1, isIn: true },
    { id: 2, isIn: false },
  ])
  const [first, second] = rows as [(typeof rows)[0], (typeof rows)[0]]
  const ticks = createTicks({ rows: () => rows, keyOf: ({ id }) => id, isInitiallyOn: ({ isIn }) => isIn })
  ticks.toggle(first)
  ticks.toggle(second)
  // Both rows have left their initial state: 1 was on, 2 was off.
  expect([ticks.rows, ticks.added, ticks.removed]).toEqual([[second], [second], [first]])
  ticks.toggle(first)
  ticks.toggle(second)
  expect([ticks.rows, ticks.added, ticks.removed]).toEqual([[first], [], []])
})

test('changed rows still count after a search has removed them from the list', () => {
  const [a, b] = [{ id: 1 }, { id: 2 }]
  const shown = shallowRef([a])
  const ticks = createTicks({ rows: () => shown.value, keyOf: ({ id }) => id, isInitiallyOn: () => false })
  ticks.toggle(a)
  shown.value = [b]
  ticks.toggle(b)
  // `rows` lists the shown rows first, then changed ones that are hidden; `added` follows the
  // order of the toggles.
  expect([ticks.rows, ticks.added]).toEqual([
    [b, a],
    [a, b],
  ])
})
