import dayjs from 'dayjs'
import { serverNow } from './clock'

// The server sends end times as Unix seconds.

/** A date, or a date and time, without a time zone. */
const zonelessTime = /^(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?:[T\s]+(\d{1,2}):(\d{1,2})(?::(\d{1,2}))?(?:\.\d+)?)?$/
/** China's offset from UTC in hours, all year. */
const chinaUtcOffset = 8

/** Matches Unix milliseconds, as a number or as text. */
const millisecondsPattern = /^\d{12,}$/

/**
 * Parses "2026-01-31 16:00:00" into Unix seconds. A text without a time zone is China's time, wherever the phone is.
 * Some backends send milliseconds instead. Returns undefined for unreadable text and for the year 0001, which means "no time".
 */
export function readTime(time: number | string | null | undefined): number | undefined {
  const text = String(time ?? '').trim()
  if (!text || text.startsWith('0001')) return undefined
  if (millisecondsPattern.test(text)) return Math.floor(Number(text) / 1000)
  const parts = zonelessTime.exec(text)
  if (!parts) return dayjs(text).isValid() ? dayjs(text).unix() : undefined
  const [year = 0, month = 1, day, hour = 0, minutes = 0, seconds = 0] = parts.slice(1).map((part) => Number(part ?? 0))
  return Date.UTC(year, month - 1, day, hour - chinaUtcOffset, minutes, seconds) / 1000
}

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** Milliseconds until a time in Unix seconds. Negative once the time has passed. */
export const getRemainingMs = (seconds: number) => seconds * 1000 - serverNow()

const splitDuration = (ms: number) => ({
  days: Math.floor(ms / day),
  hours: Math.floor((ms % day) / hour),
  minutes: Math.floor((ms % hour) / minute),
  seconds: Math.floor((ms % minute) / 1000),
})

interface CountdownParts extends ReturnType<typeof splitDuration> {
  /** In ms. When 0 or less, the time is up and the other fields are meaningless. */
  timeDifference: number
}

export function getCountdownParts(end: number): CountdownParts {
  const timeDifference = getRemainingMs(end)
  return { timeDifference, ...splitDuration(timeDifference) }
}

/** "05d03h", or "已结束". */
export function formatRemainingDaysHours(end: number): string {
  const left = end - Math.floor(serverNow() / 1000)
  if (left < 0) return '已结束'
  return `${twoDigits(Math.floor(left / 86400))}d${twoDigits(Math.floor((left % 86400) / 3600))}h`
}

/** "2024-08-12 16:00:05", in the phone's time zone. */
export const formatTime = (seconds: number) => dayjs.unix(seconds).format('YYYY-MM-DD HH:mm:ss')

/** Formats a backend time like `formatTime`. Returns the original text when it can't be parsed. */
export function timeText(time: number | string | null | undefined): string {
  const seconds = readTime(time)
  return seconds === undefined ? String(time || '') : formatTime(seconds)
}

/** "2024/08/12" */
export const formatDateSlash = (seconds: number) => dayjs.unix(seconds).format('YYYY/MM/DD')

/** The date part of a date text, or the date of a time in milliseconds. */
export const toDateOnly = (time: number | string | null | undefined) =>
  (millisecondsPattern.test(String(time)) ? timeText(time) : String(time ?? '')).slice(0, 10)

/** The difference between two clocks: "偏差1分5秒". `difference` in ms. */
export function formatTimeWithMillSecond(difference: number): string {
  const { hours, minutes, seconds } = splitDuration(Math.abs(difference))
  return `偏差${hours > 0 ? `${hours}时` : ''}${hours > 0 || minutes > 0 ? `${minutes}分` : ''}${seconds}秒`
}

const relativeSteps = [
  [7 * day, 4, '周前'],
  [day, 6, '天前'],
  [hour, 23, '小时前'],
  [minute, 59, '分钟前'],
] as const

/** "3天前", followed by date and time unless `short`. After five weeks, only date and time. `time` in ms. */
export function formatRelativeTime(time: number, short = false): string {
  const passed = serverNow() - time
  if (passed < minute) return '刚刚'
  const at = dayjs(time)
  for (const [length, most, word] of relativeSteps) {
    const count = Math.floor(passed / length)
    if (count >= 1 && count <= most) return ` ${count}${word}${short ? '' : at.format(' MM-DD HH:mm')}`
  }
  return at.format('YYYY-MM-DD HH:mm')
}
