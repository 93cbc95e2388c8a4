/*
 * Taps the price column several times, starting from an ascending sort by time.
 */
import { expect, test } from 'vitest'
import { nextSort, type ListSort } from './listSort'

const tap = (times: number, canBeUnsorted: boolean, start?: ListSort) =>
  Array.from({ length: times }).reduce<ListSort | undefined>((sort) => nextSort(sort, 'price', canBeUnsorted), start)

// With `canBeUnsorted` the third tap clears the order; without it, the third is descending like
// the first.
test.each([
  [1, false, { key: 'price', up: false }],
  [2, false, { key: 'price', up: true }],
  [3, false, { key: 'price', up: false }],
  [3, true, undefined],
])('after %d taps, with canBeUnsorted %s', (times, canBeUnsorted, expected) =>
  expect(tap(times, canBeUnsorted, { key: 'time', up: true })).toEqual(expected),
)
