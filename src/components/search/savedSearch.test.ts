/*
 * Checks how saved auction searches are read, described and stored, and how their filter options
 * are restored. Most cases go through `readSearch` with a record built by `saved`, which needs a
 * keyword to give a result.
 */
import { expect, test } from 'vitest'
import type { SavedSearch } from '@/serve/user'
import { choicesOf, minutesOf, readSearch, storedSearch } from './savedSearch'

const saved = (search: unknown, more: Partial<SavedSearch> = {}): SavedSearch => ({
  id: 1,
  jsonData: JSON.stringify(search),
  searchTag: 0,
  noticeFlag: 0,
  ...more,
})

// The words follow a fixed order, not that of the JSON keys: in the first row `sign` precedes
// `rc`, yet "非新秀" comes before "签字". A range with one limit uses > or <.
test.each([
  [{ keyword: '库里', cardType: '篮球', sign: 1, rc: 2, priceMin: 100, priceMax: 500 }, '篮球 非新秀 签字 当前价格100-500'],
  [{ keyword: '库里', aiPriceMin: 100, priceMax: 9 }, 'AI估价>100 当前价格<9'],
  [{ keyword: '库里' }, ''],
])('%j is described as "%s"', (search, words) => expect(readSearch(saved(search))?.words).toBe(words))

// 540 minutes / 60 = 9 hours. With `noticeFlag` 1 and no minutes the time defaults to midnight;
// with neither it is empty.
test.each([
  [{ pushMinutes: 540 }, '09:00'],
  [{ pushMinutes: 90 }, '01:30'],
  [{ noticeFlag: 1 }, '00:00'],
  [{}, ''],
])('%j: notification at "%s"', (more, time) => expect(readSearch(saved({ keyword: '库里' }, more))?.time).toBe(time))

test('leaves out searches without a keyword and unreadable ones', () => {
  expect([readSearch(saved({ sign: 1 })), readSearch({ ...saved({}), jsonData: '{"keyword' })]).toEqual([undefined, undefined])
  expect(minutesOf('21:00')).toBe(1260)
})

test('stores a search without paging fields, and restores its filter', () => {
  const sports = [
    { id: 1, name: '篮球/Basketball', ename: 'Basketball' },
    { id: 2, name: '足球/Soccer', ename: 'Soccer' },
  ]
  const stored = storedSearch(
    { page: 3, pageSize: 10, timestamp: 5, blackAgentIds: '7', orderStatus: '1', cardType: '篮球', sign: 2, priceMax: 300 },
    '库里',
  )
  expect(stored).toEqual({ keyword: '库里', orderStatus: '1', cardType: '篮球', sign: 2, priceMax: 300 })
  expect(choicesOf(stored, sports)).toMatchObject({ sports: [sports[0]], signed: 1, rookie: 0, highest: '300', lowest: '' })
})
