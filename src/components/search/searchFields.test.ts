/*
 * Checks which request fields the chosen filter options produce for auctions, eBay auctions,
 * cabinets and offers. Each case lays a few changes over an empty choice and compares the whole
 * result, so a surplus field with a defined value fails a test just as a wrong value does.
 */
import { expect, test } from 'vitest'
import { countChoices, createCardFilter, type CardChoices } from './choices'
import { auctionFields, cabinetFields, ebayAuctionFields, offerFields, ownCabinetFields } from './searchFields'

const nothing = createCardFilter().applied
const of = (change: Partial<CardChoices>): CardChoices => ({ ...nothing, ...change })
const sports = [
  { id: 1, name: '篮球/Basketball', ename: 'Basketball' },
  { id: 4, name: '足球/Soccer', ename: 'Soccer' },
]

test('leaves out fields without a choice', () => {
  for (const fields of [
    auctionFields(nothing, [5]),
    ebayAuctionFields(nothing, 7),
    cabinetFields(nothing),
    ownCabinetFields(nothing),
    offerFields(nothing),
  ])
    expect(fields).toEqual({})
})

test('each search has its own field names', () => {
  // A lowest price of "0" counts as no limit, so no `priceMin` is expected below. `byPrice: 2`
  // stands for descending.
  const choices = of({ sports, rookie: 2, signed: 1, lowest: '0', highest: '300', byPrice: 2, inWarehouse: true })
  const shared = { rc: 2, sign: 1, priceMax: 300 }
  expect(auctionFields(choices)).toEqual({ ...shared, cardType: '篮球,足球', sortType: 'final_price', ascSort: 'desc' })
  expect(cabinetFields(choices)).toEqual({ ...shared, cardType: '篮球,足球', sortType: 'rmb_price', ascSort: 'desc' })
  expect(offerFields(choices)).toEqual({ ...shared, sportId: '1,4', isWareCard: 1 })
  // 300 dollars at a rate of 7.1 become 2130 yuan. The chosen sort order isn't sent here.
  expect(ebayAuctionFields(choices, 7.1)).toEqual({ ...shared, priceMax: 2130, sportIds: '1,4' })
  expect(countChoices(choices)).toBe(6)
})

// Excluding both warehouses drops `wareconfigIds` instead of sending an empty list.
test.each<[Partial<CardChoices>, object]>([
  [{ seller: 1 }, { onlyShowShop: 0, wareconfigIds: [5, 8] }],
  [
    { seller: 1, withoutWarehouses: [5] },
    { onlyShowShop: 0, wareconfigIds: [8] },
  ],
  [{ seller: 1, withoutWarehouses: [5, 8] }, { onlyShowShop: 0 }],
  [{ seller: 2 }, { onlyShowShop: 1 }],
  [{ seller: 15 }, { searchAuctionType: [15] }],
])('auction fields for %j', (change, expected) => expect(auctionFields(of(change), [5, 8])).toEqual(expected))

// Opposite directions, 1 and 2, cancel sorting altogether.
test.each<[Partial<CardChoices>, object]>([
  [
    { byPrice: 1, byTime: 1 },
    { sortType: 'rmb_price,on_sale_expire_ts', ascSort: 'asc,asc' },
  ],
  [{ byPrice: 1, byTime: 2 }, {}],
  [{ byTime: 2 }, { sortType: 'on_sale_expire_ts', ascSort: 'desc' }],
  [{ sports }, { cardType: '篮球,足球', keyword: 'PSA篮球,足球' }],
])("the user's own cabinet by %j", (change, expected) => expect(ownCabinetFields(of(change), change.sports && 'PSA')).toEqual(expected))
