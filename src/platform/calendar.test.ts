/*
 * Checks the calendar text for titles with special characters, for the length of lines and for the
 * fields of an entry. Wrapped lines are joined again before a title is compared, since a break may
 * fall anywhere inside it.
 */
import { expect, test } from 'vitest'
import { calendarText } from './calendar'

/**
 * Months count from 0 and the hour is in UTC, so this is 20260131T080000Z.
 */
const entry = { id: 'auction-5', start: Date.UTC(2026, 0, 31, 8), minutesBefore: 5 }
const unfold = (text: string) => text.replaceAll('\r\n ', '')

test('a title cannot inject lines or fields', () => {
  const text = calendarText({ ...entry, title: 'RC; 银折, \\1\r\nEND:VEVENT\nX:1' })
  expect(unfold(text).split('\r\n')).toContain('SUMMARY:RC\\; 银折\\, \\\\1\\nEND:VEVENT\\nX:1')
  expect(unfold(text).match(/^END:VEVENT/gm)).toHaveLength(1)
})

test('lines are wrapped at 75 bytes without splitting a character', () => {
  // Chinese characters take 3 bytes in UTF-8 and the emoji 4, so counting characters would give
  // lines that are too long.
  const title = '二〇一八年银折东契奇新秀卡🏀'.repeat(8)
  const text = calendarText({ ...entry, title })
  expect(Math.max(...text.split('\r\n').map((line) => new TextEncoder().encode(line).length))).toBeLessThanOrEqual(75)
  expect(unfold(text)).toContain(`SUMMARY:${title}\r\n`)
})

test('an entry has an alarm before its start, and an id that replaces earlier entries', () => {
  const lines = calendarText({ ...entry, title: 'a' }).split('\r\n')
  expect(lines).toEqual(expect.arrayContaining(['METHOD:PUBLISH', 'DTSTART:20260131T080000Z', 'TRIGGER:-PT5M', 'UID:auction-5@tessaro']))
})
