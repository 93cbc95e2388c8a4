/*
 * Checks the two entries that depend on the configuration.
 */
import { expect, test } from 'vitest'
import { listQuickEntries } from './quickEntries'

test('the configuration decides about the eBay zone and where card prices are looked up', () => {
  const list = (isOldCheckList: boolean, appKVConfig: object) => listQuickEntries({ isOldCheckList, appKVConfig })
  expect(list(true, { ebayStatus: '1' })[4]?.name).toBe('ebay专区')
  // An empty configuration counts as not loaded, so the entry holds its place.
  expect(list(true, {})[4]).toMatchObject({ name: 'ebay专区', isAwaited: true })
  // The status is compared as text: the number 1 leaves the entry out.
  expect(list(true, { ebayStatus: 1 }).map(({ name }) => name)).not.toContain('ebay专区')
  expect(list(true, {})[0]).toMatchObject({ target: '/pages/search/index', query: { tabActiveIndex: 1 } })
  expect(list(false, {})[0]).toMatchObject({ target: '/pages/appHome/CardPriceTrend/cardPriceHome', isNew: true })
  expect(list(false, { showNewTag: 'false' })[0]?.isNew).toBe(false)
})
