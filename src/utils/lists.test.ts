/*
 * Checks how comma-separated settings are read and how a newly loaded page joins the rows on
 * screen.
 */
import { expect, test } from 'vitest'
import { isShownTo, mergeListByKey, splitList } from './lists'

test.each([
  ['1,,2', ['1', '2']],
  ['', []],
  [null, []],
])('splits %j', (text, parts) => expect(splitList(text)).toEqual(parts))

test('a row that is loaded again moves to the end with its new values', () => {
  const rows = (...ids: number[]) => ids.map((id) => ({ id, price: 1 }))
  const fresh = [{ id: 2, price: 5 }, ...rows(4)]
  expect(mergeListByKey(rows(1, 2, 3), fresh, 'id')).toEqual([...rows(1, 3), ...fresh])
  // Row 2 is left out despite its new price, since its id was already shown.
  expect(mergeListByKey(rows(1, 2, 3), fresh, 'id', false)).toEqual(rows(4))
})

// Ids are compared without trimming, so " 34" doesn't match user 34.
test.each([
  ['all', 3, true],
  ['12,34', 34, true],
  ['12,34', 3, false],
  ['12, 34', 34, false],
  ['0', 0, false],
])('a feature for "%s" is shown to user %i: %s', (ids, userId, isShown) => expect(isShownTo(ids, userId)).toBe(isShown))
