/*
 * Checks the options of a level, the filter for its request and the final search text.
 */
import { expect, test } from 'vitest'
import { filterAbove, guideSearch, readLevel } from './guide'

test('sports without cards are not offered, and years begin with the newest', () => {
  const sports = [
    ['篮球', 1],
    ['足球', 2],
  ].map(([name, id]) => ({ id: Number(id), name: String(name), ename: '' }))
  // The two counts of sport 1 add up to 3 + 4 = 7. Sport 2 has no count and sport 9 no name, so
  // neither is offered.
  expect(
    readLevel(
      0,
      [
        { sportId: 1, value: 3 },
        { sportId: 1, value: 4 },
        { sportId: 9, value: 5 },
      ],
      sports,
    ),
  ).toEqual([['1', '篮球 (7条)']])
  // The empty label is dropped, as nothing could be searched for by it.
  const years = ['1999', '2024', '', '2003'].map((label) => ({ label, value: 2 }))
  expect(readLevel(1, years, sports).map(([, name]) => name)).toEqual(['2024 (2条)', '2003 (2条)', '1999 (2条)'])
})

test('each level is filtered by the choices above it', () => {
  const choices = ['1', '2024', 'Orbis', 'Prime', '']
  expect(filterAbove(choices, 0)).toEqual({})
  // Level 2 is filtered by levels 0 and 1 only, not by its own choice.
  expect(filterAbove(choices, 2)).toEqual({ sportId: 1, year: 2024 })
  expect(filterAbove(choices, 4)).toEqual({ sportId: 1, year: 2024, brand: 'Orbis', setName: 'Prime' })
})

// Empty levels leave no extra spaces in the text.
test.each([
  [['1', '2024', 'Orbis', '', ''], { sportId: 1, searchValue: '2024 Orbis' }],
  [['1', '', '', '', ''], undefined],
])('%j searches for %j', (choices, search) => expect(guideSearch(choices)).toEqual(search))
