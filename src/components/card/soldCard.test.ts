/*
 * Checks how the platform and market of a sale are read from incomplete or inconsistent records.
 */
import { expect, test } from 'vitest'
import { Market, marketOf, platformOf } from './soldCard'

// The name is matched before the id, so PWCC keeps its logo although its id contains `ts`.
test.each([
  [{ platform: 'EBAY', id: '1' }, 'ebayItem'],
  [{ platform: 'PWCC', id: 'ts-1' }, 'pwcc'],
  [{ platform: 'Fanatics Collect', id: '1' }, 'fanatics'],
  [{ platform: 'k', id: 'ts-1' }, 'tessa'],
  [{ id: '1ts' }, 'tessa'],
])('%j has the logo %s', (trade, logo) => expect(platformOf(trade)?.logo).toBe(`/static/image/${logo}.png`))

test('platforms without a logo are shown by name, if they have one', () => {
  // Lowercase `fanatics` misses the case-sensitive pattern, and `k` counts as no name.
  expect([platformOf({ platform: 'fanatics', id: '1' }), platformOf({ platform: 'k', id: '1' }), platformOf({ id: '1' })]).toEqual([
    { name: 'fanatics' },
    undefined,
    undefined,
  ])
})

test.each([
  [{}, Market.overseas],
  [{ tradePosition: 0 }, Market.overseas],
  [{ tradePosition: 1 }, Market.home],
])('a sale with %j belongs to market %i', (row, market) => expect(marketOf(row)).toBe(market))
