import { expect, test } from 'vitest'
import { mergeChange } from './mergeChange'

const signed = { name: '签字', checked: true }
const rookie = { name: '新秀', checked: true }
const all = { id: 10_003, name: '全部' }

test.each<[string, before: unknown, mine: unknown, now: unknown, merged: unknown]>([
  ['nobody has touched stays', 'a', 'a', 'a', 'a'],
  ['only the others have changed is theirs', 'a', 'a', 'b', 'b'],
  ['both have changed is the own', 'a', 'b', 'c', 'b'],
  ['was emptied is empty', 'a', '', 'c', ''],
  ['others have filled in first is theirs', undefined, null, 'b', 'b'],
  [
    'is only meant together is not mixed',
    { city: '深圳', district: '南山' },
    { city: '广州', district: '天河' },
    { city: '北京', district: '东城' },
    { city: '广州', district: '天河' },
  ],
  ['was chosen is known by its id', all, { ...all, checked: true }, { id: 10_001, name: '仅新秀' }, { id: 10_001, name: '仅新秀' }],
  ['was put into a list on either side is there, and what was taken out is not', [1, 2, 3], [4, 1, 3], [1, 2, 5], [4, 1, 5]],
  ['stood twice in a list can stand there once', [5, 5], [5], [5, 5], [5]],
  [
    'was switched in a list is switched, whatever became of the list',
    [signed, rookie],
    [{ ...signed, checked: false }, rookie],
    [{ ...rookie, checked: false }],
    [
      { ...signed, checked: false },
      { ...rookie, checked: false },
    ],
  ],
  ['has no id in a list goes by its words', [{ cname: '甲' }], [{ cname: '甲' }, { cname: '乙' }], [], [{ cname: '乙' }]],
])('what %s', (_, before, mine, now, merged) => {
  expect(mergeChange({ field: before }, { field: mine }, { field: now })).toEqual({ field: merged })
})
