import { createId } from './id'
import { saveFile } from './media'

export interface Reminder {
  title: string
  /** Time in ms. */
  start: number
  end?: number
  notes?: string
  minutesBefore?: number
  /** A second entry with the same id replaces the first one in the calendar. */
  id?: string
}

const escapeText = (text: string) =>
  text
    .replace(/[\\;,]/g, '\\$&')
    .replace(/\r\n|[\r\n]/g, '\\n')
    .replace(/\p{Cc}/gu, '')
/** Formats a time like 20260131T080000Z. */
const timeText = (ms: number) => new Date(ms).toISOString().replace(/[-:]|\.\d+/g, '')

/** Wraps lines at 75 bytes, as the format requires. Continuation lines begin with a space. */
function foldLine(line: string): string {
  const parts = ['']
  let bytes = 0
  for (const letter of line) {
    const size = new TextEncoder().encode(letter).length
    if (bytes + size > 74) {
      parts.push('')
      bytes = 0
    }
    parts[parts.length - 1] += letter
    bytes += size
  }
  return parts.join('\r\n ')
}

export function calendarText({ title, start, end = start, notes = '', minutesBefore = 5, id = createId() }: Reminder): string {
  const alarm = ['BEGIN:VALARM', 'ACTION:DISPLAY', `DESCRIPTION:${escapeText(title)}`, `TRIGGER:-PT${minutesBefore}M`, 'END:VALARM']
  const lines = [
    'BEGIN:VCALENDAR',
    'VERSION:2.0',
    'PRODID:-//Tessaro//Reminders//ZH',
    'METHOD:PUBLISH',
    'BEGIN:VEVENT',
    `UID:${escapeText(id)}@tessaro`,
    `DTSTAMP:${timeText(Date.now())}`,
    `DTSTART:${timeText(start)}`,
    `DTEND:${timeText(end)}`,
    `SUMMARY:${escapeText(title)}`,
    ...(notes ? [`DESCRIPTION:${escapeText(notes)}`] : []),
    ...alarm,
    'END:VEVENT',
    'END:VCALENDAR',
  ]
  return `${lines.map(foldLine).join('\r\n')}\r\n`
}

/**
 * Saves a file for the phone's calendar. There is no reminder until the user opens the file. Once imported, only the
 * user can delete the entry.
 */
export const saveReminder = (reminder: Reminder) => saveFile(new Blob([calendarText(reminder)], { type: 'text/calendar' }), 'tessaro.ics')
