/*
 * Checks how times are parsed and worded, with the clock frozen before each test so that
 * countdowns and ages come out exact.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { formatRelativeTime, formatRemainingDaysHours, formatTimeWithMillSecond, getCountdownParts, readTime, toDateOnly } from './time'

const now = 1_700_000_000
beforeEach(() => void vi.useFakeTimers({ now: now * 1000 }))
afterEach(() => void vi.useRealTimers())

test('counts down to a time', () => {
  const end = now + 2 * 86400 + 3 * 3600 + 4 * 60 + 5
  expect(getCountdownParts(end)).toEqual({ timeDifference: (end - now) * 1000, days: 2, hours: 3, minutes: 4, seconds: 5 })
  expect(formatRemainingDaysHours(end)).toBe('02d03h')
  expect(formatRemainingDaysHours(now - 1)).toBe('已结束')
})

// China is eight hours ahead of UTC: 16:00:05 there is 08:00:05 UTC, and a bare date starts at
// 16:00 UTC on the day before.
test.each([
  ['2026-01-31 16:00:05', Date.UTC(2026, 0, 31, 8, 0, 5) / 1000],
  ['2026/1/31', Date.UTC(2026, 0, 30, 16) / 1000],
  ['2026-01-31T08:00:05Z', Date.UTC(2026, 0, 31, 8, 0, 5) / 1000],
  [1_769_846_405_123, Date.UTC(2026, 0, 31, 8, 0, 5) / 1000],
  ['1769846405123', Date.UTC(2026, 0, 31, 8, 0, 5) / 1000],
  ['0001-01-01 00:00:00', undefined],
  ['soon', undefined],
  ['', undefined],
  [null, undefined],
])('"%s" is read as %s in any time zone', (text, seconds) => {
  vi.stubEnv('TZ', 'America/New_York')
  // The epoch is 19:00 in New York, so this proves that the stubbed zone took effect.
  expect(new Date(0).getHours()).toBe(19)
  expect(readTime(text)).toBe(seconds)
  vi.unstubAllEnvs()
})

test.each([
  ['2026-01-31 16:00:05', '2026-01-31'],
  [Date.UTC(2026, 0, 31, 12), '2026-01-31'],
  [undefined, ''],
])('the date of %s is %s', (time, date) => expect(toDateOnly(time)).toBe(date))

test.each([
  [5000, '偏差5秒'],
  [-65000, '偏差1分5秒'],
  [3605000, '偏差1时0分5秒'],
])('a clock difference of %i ms reads "%s"', (difference, text) => {
  expect(formatTimeWithMillSecond(difference)).toBe(text)
})

// Counts are rounded down: 6 days and 23 hours stay 6 days, and 34 days are 4 weeks. At 35 days
// the count would be 5, above the limit of 4, so the date appears.
test.each([
  [59_999, '刚刚'],
  [60_000, ' 1分钟前'],
  [(6 * 24 + 23) * 3_600_000, ' 6天前'],
  [7 * 86_400_000, ' 1周前'],
  [34 * 86_400_000, ' 4周前'],
  [35 * 86_400_000, '2026-02-05 12:00'],
])('%i ms ago reads "%s"', (passed, text) => {
  const noon = new Date(2026, 2, 12, 12).getTime()
  vi.setSystemTime(noon)
  expect(formatRelativeTime(noon - passed, true)).toBe(text)
})
