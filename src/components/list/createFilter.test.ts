/*
 * Takes one filter through a confirmed choice, an unconfirmed one and a reset, and compares the
 * draft with the applied choices.
 */
import { expect, test } from 'vitest'
import { createFilter } from './createFilter'

test('only confirmed choices are applied; others stay in the sheet', () => {
  const filter = createFilter(() => ({ shops: [] as number[], seller: '' }))
  filter.draft.shops = [3]
  expect([filter.applied, filter.isActive]).toEqual([{ shops: [], seller: '' }, false])
  filter.apply()
  // `apply` has copied the draft, so this later choice doesn't reach `applied`.
  filter.draft.seller = '晨光'
  expect([filter.applied, filter.isActive]).toEqual([{ shops: [3], seller: '' }, true])
  filter.reset()
  expect([filter.draft, filter.applied, filter.isActive]).toEqual([{ shops: [], seller: '' }, { shops: [], seller: '' }, false])
})
