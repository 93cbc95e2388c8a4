/*
 * Checks the request of each tab: the price range counts only in tab 0, tags and the chosen sort
 * only in tab 1.
 */
import { expect, test } from 'vitest'
import { feedSearch, type FeedCriteria } from './feedSearch'

/**
 * Cheapest first is the order of no tab by itself, so 'asc' by price appears only where the chosen
 * sort is used.
 */
const criteria: FeedCriteria = { sort: '价格低到高', tags: [], hiddenBrokers: '' }
const tag = (name: string, checked: boolean) => ({ name, checked })

// A lowest price of 0 is left out as no limit. Tags that are all unchecked still send an empty
// `keyword`, whereas without tags the field is missing.
test.each<[tab: number, changes: Partial<FeedCriteria>, expected: object]>([
  [0, { tags: [tag('vu', true)] }, { orderStatus: '1', sortType: 'final_price', ascSort: 'desc' }],
  [0, { priceMin: 0, priceMax: 500 }, { orderStatus: '1', sortType: 'final_price', ascSort: 'desc', priceMax: 500 }],
  [1, {}, { orderStatus: '1', sortType: 'final_price', ascSort: 'asc' }],
  [1, { tags: [tag('签字', true), tag('vu', false)] }, { orderStatus: '1', sortType: 'final_price', ascSort: 'asc', keyword: ['签字'] }],
  [1, { tags: [tag('vu', false)] }, { orderStatus: '1', sortType: 'final_price', ascSort: 'asc', keyword: [] }],
  [2, { priceMax: 500 }, { orderStatus: '1', sortType: 'auction_end', ascSort: 'asc' }],
  [3, { hiddenBrokers: '7,9' }, { orderStatus: '1', sortType: 'auction_start', ascSort: 'desc', blackAgentIds: '7,9' }],
  [4, {}, { searchType: 1, sortType: 'final_price', ascSort: 'desc' }],
])('the request of tab %i with %o', (tab, changes, expected) => {
  expect(feedSearch(tab, { ...criteria, ...changes })).toEqual({ hideLoading: true, fromPage: 'home', fromType: tab, ...expected })
})
