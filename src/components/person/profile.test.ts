/*
 * Covers the pure helpers for profiles, without any request.
 */
import { expect, test } from 'vitest'
import { captionImpressions, completeWarehouse, describeRegion, isBroker } from './profile'

test('a level or a role makes somebody a broker', () => {
  expect([{ agentLevel: 1 }, { roleTag: 2 }, { agentLevel: 0, roleTag: 1 }, {}].map(isBroker)).toEqual([true, true, false, false])
})

// A name that consists only of the carrier leaves an empty region, which gets no `IP:` prefix.
test.each([
  ['中国广东电信', 'IP: 广东'],
  ['中国联通', ''],
  [undefined, ''],
])('the region "%s" is shown as "%s"', (ipRegion, shown) => expect(describeRegion({ ipRegion })).toBe(shown))

// A `defaultFlag` of 0 is kept, since only null and undefined are filled in.
test("missing fields of a warehouse come from the platform's", () => {
  expect(completeWarehouse()).toEqual({ warehouseId: -1, warehouseName: 'Tessaro仓库', defaultFlag: 1 })
  expect(completeWarehouse({ warehouseId: 3, defaultFlag: 0 })).toEqual({ warehouseId: 3, warehouseName: 'Tessaro仓库', defaultFlag: 0 })
})

// Captions keep the order of first appearance; `duration` is random, so it isn't compared.
test('merges equal impressions and counts them', () => {
  const captions = captionImpressions(['发货快', '专业', '发货快'].map((impressionName) => ({ impressionName })))
  expect(captions.map(({ impressionName, count }) => [impressionName, count])).toEqual([
    ['发货快 x 2', 2],
    ['专业 x 1', 1],
  ])
})
