import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { createTicks } from './createTicks'

test('a row ticked and unticked again counts as unchanged, whether it came ticked or not', () => {
  const rows = reactive([{ id: 1, isIn: true }, { id: 2, isIn: false }])
  const [first, second] = rows as [(typeof rows)[0], (typeof rows)[0]]
  const ticks = createTicks({ rows: () => rows, keyOf: ({ id }) => id, starts: ({ isIn }) => isIn })
  ticks.toggle(first)
  ticks.toggle(second)
  expect([ticks.rows, ticks.added, ticks.removed]).toEqual([[second], [second], [first]])
  ticks.toggle(first)
  ticks.toggle(second)
  expect([ticks.rows, ticks.added, ticks.removed]).toEqual([[first], [], []])
})
