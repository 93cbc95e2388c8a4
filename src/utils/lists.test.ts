import { expect, test } from 'vitest'
import { isShownTo, splitList } from './lists'

test.each([
  ['1,,2', ['1', '2']],
  ['', []],
  [null, []],
])('a joined list: %j', (text, parts) => expect(splitList(text)).toEqual(parts))

test.each([
  ['all', 3, true],
  ['12,34', 34, true],
  ['12,34', 3, false],
  ['12, 34', 34, false],
  ['0', 0, false],
])('what is for "%s" is shown to user %i: %s', (ids, userId, isShown) => expect(isShownTo(ids, userId)).toBe(isShown))
