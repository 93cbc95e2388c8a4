import dayjs from 'dayjs'
import { serverNow } from './clock'

// End times come from the server as Unix seconds.

/** Without a zone of its own. */
const plainTime = /^(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?:[T\s]+(\d{1,2}):(\d{1,2})(?::(\d{1,2}))?(?:\.\d+)?)?$/
/** Hours by which China's clocks go before those of the world, all year. */
const zone = 8

/** Milliseconds since 1970, as a number or as text. */
const inMs = /^\d{12,}$/

/**
 * A time written as "2026-01-31 16:00:00", for everything here that takes one. Nothing for an empty text and for the year 0001,
 * which stands for none. The text names no zone: it is China's, wherever the phone is. Some backends send milliseconds instead.
 */
export function readTime(time: number | string | null | undefined): number | undefined {
  const text = String(time ?? '').trim()
  if (!text || text.startsWith('0001')) return undefined
  if (inMs.test(text)) return Math.floor(Number(text) / 1000)
  const parts = plainTime.exec(text)
  if (!parts) return dayjs(text).isValid() ? dayjs(text).unix() : undefined
  const [year = 0, month = 1, day, hour = 0, minutes = 0, seconds = 0] = parts.slice(1).map((part) => Number(part ?? 0))
  return Date.UTC(year, month - 1, day, hour - zone, minutes, seconds) / 1000
}

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** Negative once the time has passed. */
export const getRemainingMs = (seconds: number) => seconds * 1000 - serverNow()

const splitDuration = (ms: number) => ({
  days: Math.floor(ms / day),
  hours: Math.floor((ms % day) / hour),
  minutes: Math.floor((ms % hour) / minute),
  seconds: Math.floor((ms % minute) / 1000),
})

interface CountdownParts extends ReturnType<typeof splitDuration> {
  /** In ms; 0 or less when the time is up. The parts are meaningless then. */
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

/** "2024-08-12 16:00:05", by the phone's own clock. */
export const formatTime = (seconds: number) => dayjs.unix(seconds).format('YYYY-MM-DD HH:mm:ss')

/** The same of a time as the backend sends it; what can't be read stays as it came. */
export function timeText(time: number | string | null | undefined): string {
  const seconds = readTime(time)
  return seconds === undefined ? String(time || '') : formatTime(seconds)
}

/** "2024/08/12" */
export const formatDateSlash = (seconds: number) => dayjs.unix(seconds).format('YYYY/MM/DD')

/** The date of a text that begins with one, or of milliseconds. */
export const toDateOnly = (time: number | string | null | undefined) =>
  (inMs.test(String(time)) ? timeText(time) : String(time ?? '')).slice(0, 10)

/** How far two clocks are apart: "偏差1分5秒". */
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

/** How long ago something was, with its date and time behind it unless `short`; after five weeks only those. `time` in ms. */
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
