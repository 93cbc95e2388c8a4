/*
 * Checks the label and value rows built for cabinet cards and for grading lookups, mainly how
 * missing, empty and numeric fields turn out.
 */
import { expect, test } from 'vitest'
import { factsOf, lookupFacts, populationOf } from './cardFacts'

test('factsOf leaves an unknown sport empty, and shows flags as Yes or No', () => {
  expect(factsOf({ sportId: 99, year: '2020', rc: 1 }, [{ id: 1, name: '篮球/Basketball', ename: 'Basketball' }])).toEqual(
    expect.arrayContaining([
      ['类型', ''],
      ['年代', '2020'],
      ['新秀', 'Yes'],
      ['签字', 'No'],
    ]),
  )
})

test('lookupFacts shows an authentication number only when the record has a psaBarcode', () => {
  // Gives undefined for a missing row, but '' for a row with an empty value.
  const factOf = (found: object, name: string) => lookupFacts(found, '123').find(([known]) => known === name)?.[1]
  expect([factOf({}, '鉴真编号'), factOf({}, '评级编号')]).toEqual([undefined, '123'])
  // An empty `psaBarcode` still counts as present, so the number searched for moves to the other
  // row.
  expect([factOf({ psaBarcode: '' }, '鉴真编号'), factOf({ psaBarcode: '' }, '评级编号')]).toEqual(['123', ''])
  expect(factOf({ grade: 'PSA 10', jsonData: { pop_down: 4 } }, 'POPULATION')).toBe('4')
})

test('populationOf adds up counts, given as numbers or texts', () => {
  const jsonData = { pop_85: '3' as unknown as number, pop_9: 5, pop_95: 7, pop_10: 2, pop_10_black: 1 }
  // 3 + 5 + 7 + 2 + 1 = 18.
  expect(populationOf({ grade: 'BGS 9.5', jsonData }).at(-1)).toEqual(['总数', '18'])
  expect(populationOf({ grade: 'PSA 9', jsonData })).toEqual([])
})
