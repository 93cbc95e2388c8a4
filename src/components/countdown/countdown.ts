import { serverNow } from '@/utils/clock'

export interface CountdownLook {
  showDay?: boolean
  showHour?: boolean
  showMinute?: boolean
  showSecond?: boolean
  /** "05:07" instead of "05h07m". */
  showColon?: boolean
  zeroPad?: boolean
}

/**
 * Formats at most two units: "02d03h", "05h07m", "07m09s", or "05h09s" when the minutes are 0. Without `showDay`, days are
 * added to the hours.
 */
export function formatCountdown(
  seconds: number,
  { showDay = true, showHour = true, showMinute = true, showSecond = true, showColon = false, zeroPad = true }: CountdownLook = {},
): string {
  const left = Math.max(0, Math.floor(seconds))
  const days = showDay ? Math.floor(left / 86400) : 0
  const hours = Math.floor(left / 3600) - 24 * days
  const minutes = Math.floor(left / 60) % 60
  const write = (value: number) => (zeroPad && value < 10 ? `0${value}` : String(value))

  const parts: string[] = []
  if (hours > 0 && showHour) parts.push(write(hours) + (showColon ? '' : 'h'))
  if (minutes > 0 && days === 0 && showMinute) parts.push(write(minutes) + (showColon ? '' : 'm'))
  if (days === 0 && (hours === 0 || minutes === 0) && showSecond) parts.push(write(left % 60) + (showColon ? '' : 's'))
  return (days > 0 ? `${write(days)}d` : '') + parts.join(showColon ? ':' : '')
}

// All countdowns of the app share one timer. It fires on the server's full second, so that they change in the same frame.

type Tick = (nowInSeconds: number) => void

const ticks = new Set<Tick>()
let timer: ReturnType<typeof setTimeout> | undefined

export const nowInSeconds = () => Math.floor(serverNow() / 1000)

function schedule() {
  timer = setTimeout(run, 1000 - (serverNow() % 1000))
}

function run() {
  const now = nowInSeconds()
  for (const tick of ticks) tick(now)
  if (ticks.size > 0) schedule()
  else timer = undefined
}

/** Calls `tick` every second. Returns a function that stops it. */
export function everySecond(tick: Tick): () => void {
  ticks.add(tick)
  if (timer === undefined) schedule()
  return () => void ticks.delete(tick)
}
