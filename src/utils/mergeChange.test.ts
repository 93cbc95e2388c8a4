/*
 * Checks the three-way merge of a user's edit with a record that may have changed meanwhile. Each
 * case gives the value before the edit, the user's value, the current value and the expected
 * result.
 */
import { expect, test } from 'vitest'
import { mergeChange } from './mergeChange'

/**
 * Without an id, options are matched by name but compared by whole content, so a different
 * `checked` counts as a change.
 */
const signed = { name: '签字', checked: true }
const rookie = { name: '新秀', checked: true }
const all = { id: 10_003, name: '全部' }

// In the list case, 4 is the user's addition, 3 is gone from the current list, 2 was removed by
// the user and 5 is appended from the current list: [4, 1, 5].
test.each<[string, before: unknown, mine: unknown, now: unknown, merged: unknown]>([
  ['a value that nobody changed stays', 'a', 'a', 'a', 'a'],
  ['a value changed only elsewhere is taken over', 'a', 'a', 'b', 'b'],
  ["of two changes, the user's own wins", 'a', 'b', 'c', 'b'],
  ['an emptied value stays empty', 'a', '', 'c', ''],
  ['null counts as unchanged when there was no value', undefined, null, 'b', 'b'],
  [
    'the fields of a record are not mixed',
    { city: '深圳', district: '南山' },
    { city: '广州', district: '天河' },
    { city: '北京', district: '东城' },
    { city: '广州', district: '天河' },
  ],
  ['options are compared by id', all, { ...all, checked: true }, { id: 10_001, name: '仅新秀' }, { id: 10_001, name: '仅新秀' }],
  ['a list keeps additions and removals of both sides', [1, 2, 3], [4, 1, 3], [1, 2, 5], [4, 1, 5]],
  ['one of two equal list items can be removed', [5, 5], [5], [5, 5], [5]],
  [
    'an option switched by the user stays switched when the list changed elsewhere',
    [signed, rookie],
    [{ ...signed, checked: false }, rookie],
    [{ ...rookie, checked: false }],
    [
      { ...signed, checked: false },
      { ...rookie, checked: false },
    ],
  ],
  ['list items without an id are compared by content', [{ cname: '甲' }], [{ cname: '甲' }, { cname: '乙' }], [], [{ cname: '乙' }]],
])('%s', (_, before, mine, now, merged) => {
  expect(mergeChange({ field: before }, { field: mine }, { field: now })).toEqual({ field: merged })
})
