/*
 * Checks how the trend page's choices become request fields and a title, and how replies become
 * filter options, chart values and a headline. `choose` fills in a complete set of choices, so
 * each case names only what differs from basketball, global market and last quarter.
 */
import { expect, test } from 'vitest'
import {
  cardQuery,
  facetQuery,
  headlineOf,
  indexQuery,
  noFilters,
  noOptions,
  opportunityQuery,
  readFacets,
  readIndex,
  shownSports,
  titleOf,
  type TrendChoices,
} from './trendQuery'

const sport = { id: 1, name: '篮球/Basketball', ename: 'Basketball' }
const choose = (choices: Partial<TrendChoices>): TrendChoices => ({
  ...noFilters(),
  sport,
  market: 'global',
  period: 'quarter',
  ...choices,
})
/**
 * The label is for titles; requests carry the name.
 */
const player = { id: 7, label: '阿玛拉·奥科耶', name: 'Amara Okoye' }

test('all requests carry the same filters, each in its own fields', () => {
  const choices = choose({ player, brand: 'Kestrel', year: '2024', features: ['rc', 'patch'], market: 'cn', period: 'all' })
  const filters = { sportId: 1, player: 'Amara Okoye', brand: 'Kestrel', year: '2024', rc: 1, patch: 1 }
  expect(indexQuery(choices)).toEqual({ ...filters, marketType: 1, lastDayCount: -1 })
  expect(facetQuery(choices)).toEqual({ ...filters, lastDayCount: -1 })
  // The empty highest price reads as 0 and is left out, so no `maxPrice` is expected.
  expect(cardQuery(choices, { key: 'soldTime', up: false }, { lowest: '80', highest: '' })).toEqual({
    ...filters,
    tradeScope: 'cn',
    timeScope: 'all',
    sortField: 'soldTime',
    orderType: 'desc',
    minPrice: 80,
  })
  // This request has no market, and without a sort it has no sort fields either.
  expect(opportunityQuery(choices, undefined)).toEqual({ ...filters, timeScope: 'all' })
})

test.each([
  ['brand', 'brand'],
  ['setName', 'set_name'],
  ['cardNum', undefined],
] as const)('after a %s is chosen, its other values are still counted (aggExcludeField %s)', (facet, excluded) => {
  // `cardNum` has no name for exclusion, so the field stays away.
  expect(facetQuery(choose({ [facet]: 'x' }), facet).aggExcludeField).toBe(excluded)
})

test.each([
  [{ cardNum: 'all', printNum: 'all' }, {}, '全部 全部'],
  [{ cardNum: '12', printNum: 'none' }, { cardNum: '12', printNum: 0 }, '12 无'],
  [{ printNum: '75' }, { printNum: 75 }, '75'],
])('choices %j are sent as %j', (chosen, fields, words) => {
  // "all" appears in the title but sends nothing, while "none" is sent as a print run of 0.
  expect(indexQuery(choose(chosen))).toEqual({ sportId: 1, marketType: 3, lastDayCount: 90, ...fields })
  expect(titleOf(choose(chosen))).toBe(`篮球 ${words} 卡价走势`)
})

test('readFacets sorts options, and keeps the previous brands when the response has none', () => {
  const keys = (...values: (string | number)[]) => values.map((key) => ({ key }))
  // Mixes numbers, texts, an empty key and a missing key, because the backend's facets may hold
  // any of them.
  const first = readFacets(
    {
      brands: [...keys('Orbis', '', 'Halden'), {}],
      years: keys(2019, '2024', 2021),
      cardNums: keys('100', '9', '12'),
      printNums: keys(99, 0, 10),
    },
    noOptions(),
  )
  const names = (options: typeof first) =>
    Object.fromEntries(Object.entries(options).map(([name, list]) => [name, list.map(([, text]) => text).join()]))
  // Empty keys are gone, years run from new to old, and 9 comes before 12 and 100. The print run 0
  // appears just once, as the fixed option "无".
  expect(names(first)).toEqual({
    brand: 'Orbis,Halden',
    year: '2024,2021,2019',
    setName: '',
    cardNum: '全部,9,12,100',
    printNum: '全部,无,10,99',
  })
  // Brands and years survive the empty reply; card numbers and print runs shrink to their fixed
  // options.
  expect(names(readFacets({ brands: [] }, first))).toEqual({ ...names(first), cardNum: '全部', printNum: '全部,无' })
})

test('headlineOf compares a point with the first one', () => {
  const points = [100, 120, 150].map((global, n) => ({ date: `2026-01-0${n + 1}`, global }))
  // The point with an empty date is dropped, so index 0 is the value 100.
  const { dates, values } = readIndex([{ date: '' }, ...points], 'global')
  expect(dates).toHaveLength(3)
  expect(headlineOf(values, 2)).toEqual({ figure: 150, change: (50 / 150) * 100 })
  // `toEqual` treats an undefined `change` as absent. An index of -1 into an empty list reads as
  // 0.
  expect([headlineOf(values, 0), headlineOf([5, 0], 1), headlineOf([], -1)]).toEqual([
    { figure: 100 },
    { figure: 0, change: 0 },
    { figure: 0 },
  ])
  // These points have no domestic value, so each reads as 0.
  expect(readIndex(points, 'cn').values).toEqual([0, 0, 0])
})

test('shownSports returns two sports when the configuration limits them', () => {
  const sports = ['Pokemon', 'Basketball', 'A', 'B', 'C', 'Soccer'].map((ename, id) => ({ id, name: ename, ename }))
  expect(shownSports(sports, true).map(({ ename }) => ename)).toEqual(['Basketball', 'Soccer'])
  // Six sports go in, so the last one is cut off.
  expect(shownSports(sports, false)).toHaveLength(5)
})
