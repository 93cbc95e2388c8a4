/*
 * Builds the request for one tab from a base set of criteria plus a few changes, and compares the
 * whole body, so an unexpected extra field fails as well.
 */
import { expect, test } from 'vitest'
import { createCardFilter } from '@/components/search/choices'
import { marketSearch, type MarketCriteria } from './marketSearch'

const tag = (name: string, checked = true) => ({ name, checked })
const criteria: MarketCriteria = { text: '', tags: [], sort: '最快结束', choices: createCardFilter().applied }
const most = { orderStatus: '0', sortType: 'bid_cnt', ascSort: 'desc' }
const soon = { orderStatus: '0', sortType: 'expiration_at', ascSort: 'asc' }

// Tab 0 ignores tags, so its keyword is just the text. Tab 1 pairs the text with every checked
// tag: '编号' is unchecked and drops out, which leaves '篮球 签字' and '篮球 新秀'. The sold tab expects no
// sort fields.
test.each<[tab: number, changes: Partial<MarketCriteria>, expected: object]>([
  [0, { text: '篮球', tags: [tag('签字')] }, { ...most, keyword: ['篮球'] }],
  [0, { choices: { ...criteria.choices, highest: '300' } }, { ...most, priceMax: 300 }],
  [1, { text: '篮球', tags: [tag('签字'), tag('编号', false), tag('新秀')] }, { ...soon, keyword: ['篮球 签字', '篮球 新秀'] }],
  [1, { tags: [tag('签字'), tag('新秀')] }, { ...soon, keyword: ['签字', '新秀'] }],
  [1, { tags: [tag('签字', false)], sort: '价格高到低' }, { orderStatus: '0', sortType: 'rmb_price', ascSort: 'desc' }],
  [1, { text: '篮球' }, { ...soon, keyword: ['篮球'] }],
  [2, {}, soon],
  [3, {}, { orderStatus: '0', sortType: 'create_at', ascSort: 'desc' }],
  [4, {}, { orderStatus: '2,3,4' }],
])('the request of tab %i with %j', (tab, changes, expected) => expect(marketSearch(tab, { ...criteria, ...changes })).toEqual(expected))
