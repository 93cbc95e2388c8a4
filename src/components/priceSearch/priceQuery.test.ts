/*
 * Checks how a price page's query turns into tabs, starting text, sport and filter criteria.
 */
import { expect, test } from 'vitest'
import { readPriceQuery, type PriceQuery } from './priceQuery'

const names = (query: PriceQuery) => readPriceQuery(query).tabs?.map(({ name }) => name)

test('the query decides which tabs are shown', () => {
  expect([names({}), names({ searchPrice: true }), names({ searchPrice: 'true' })]).toEqual([
    undefined,
    ['国外交易', '国内交易'],
    ['国外交易', '国内交易'],
  ])
  // Any defined `searchPrice` other than true selects the catalogue, so 'false' isn't the same as
  // leaving it out.
  expect([names({ searchPrice: 'false' }), names({ pictorialGuide: 'true' })]).toEqual([['Checklist'], ['Checklist']])
})

// `toMatchObject` compares just the fields listed in a row. With `searchPrice: true`,
// `searchValue` is ignored because it belongs to the catalogue. The card description gives "Okoye"
// + " patch", but without `tabActiveIndex` it isn't read at all, so text and criteria stay empty.
test.each<[PriceQuery, object]>([
  [
    { tabActiveIndex: '1', keyword: '100% 新秀' },
    { tab: 1, text: '100% 新秀', criteria: {} },
  ],
  [
    { searchPrice: 'no', searchValue: '签字' },
    { tab: 0, text: '签字' },
  ],
  [{ searchPrice: true, searchValue: '签字' }, { text: '' }],
  [
    { pictorialGuide: true, data: encodeURIComponent('{"sportId":2,"searchValue":"金折"}') },
    { text: '金折', sportId: 2 },
  ],
  [
    { tabActiveIndex: 0, screeningData: { rc: 1, year: 2020, brand: 'Topps', player: 'Okoye', patch: 1, sportId: 1 } },
    { text: 'Okoye patch', sportId: 1, criteria: { rookie: true, signed: false, year: '2020', brand: 'Topps' } },
  ],
  [{ screeningData: { player: 'Okoye' } }, { text: '', criteria: {} }],
  [
    { pictorialGuide: true, data: 'null' },
    { text: '', sportId: undefined },
  ],
])('%j', (query, start) => expect(readPriceQuery(query)).toMatchObject(start))
