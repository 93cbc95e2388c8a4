/*
 * Pins the percentage and axis texts of the chart with exact outputs, edge cases included.
 */
import { expect, test } from 'vitest'
import { changeSince, describeChange } from './change'
import { axisDates, axisValue } from './chartText'

// The later value is the base: 100 to 150 gives 50 / 150, so 33.33%, and 150 to 120 gives 30 /
// 120.
test.each([
  [100, 150, { trend: 'rise', text: '33.33%' }],
  [150, 120, { trend: 'fall', text: '25.00%' }],
  [120, 120, { trend: 'flat', text: '0.00%' }],
  [120, 0, { trend: 'flat', text: '0.00%' }],
])('the change from %d to %d', (first, value, expected) => expect(describeChange(changeSince(first, value))).toEqual(expected))

test('a missing change is shown as 0', () => expect(describeChange(Number.NaN)).toEqual({ trend: 'flat', text: '0.00%' }))

// Only the pair two years apart exceeds 366 days and switches to year and month.
test.each([
  [
    ['2026-09-24', '2026-12-23'],
    ['09/24', '12/23'],
  ],
  [
    ['2025-12-30', '2026-01-02'],
    ['12/30', '01/02'],
  ],
  [
    ['2024-03-01', '2026-03-01'],
    ['2024/03', '2026/03'],
  ],
  [
    ['1月', '2月'],
    ['1月', '2月'],
  ],
])('the axis shows the dates %j as %j', (dates, expected) => expect(axisDates(dates)).toEqual(expected))

test('the axis shows short values', () => {
  // From a million on, values count in units of 万: 12,000,000 / 10,000 is 1,200.
  expect([axisValue(14_000, '￥'), axisValue(0.5, '$'), axisValue(12_000_000)]).toEqual(['￥14,000', '$0.50', '1,200万'])
})
