/*
 * Checks the day headings against a fixed current time, so the result doesn't depend on the date
 * of the run.
 */
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import { nameDays } from './offerDays'

test('nameDays puts each day above its first row, and calls the current day 今天', () => {
  const rows = ['2026-12-23 10:00:00', '2026-12-23 08:00:00', '2026-12-21 23:59:59', '2026-12-23 00:10:00'].map((offerCreatedAt, i) => ({
    auctionOfferId: i,
    offerUserId: 7,
    offerCreatedAt,
  }))
  // Row 3 adds no heading: its day already belongs to row 0.
  expect([...nameDays(rows, dayjs('2026-12-23 12:00:00').valueOf())]).toEqual([
    ['0-7', '今天'],
    ['2-7', '2026/12/21'],
  ])
})
