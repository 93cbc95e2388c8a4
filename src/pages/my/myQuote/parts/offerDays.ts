/*
 * Builds day headings for a list of offers, keyed by thread so that a row can look up its own
 * heading.
 */
import dayjs from 'dayjs'
import type { MyOfferItem } from '@/serve/order'
import { serverNow } from '@/utils/clock'
import { formatDateSlash, readTime } from '@/utils/time'

export const keyOfThread = ({ auctionOfferId, offerUserId }: MyOfferItem) => `${auctionOfferId}-${offerUserId}`

/** Returns the day headings, by the key of each day's first row. */
export function nameDays(rows: readonly MyOfferItem[], now = serverNow()): ReadonlyMap<string, string> {
  const firsts = new Map<string, string>()
  for (const row of rows) {
    const day = formatDateSlash(readTime(row.offerCreatedAt) ?? 0)
    // The first row of a day wins, even if the day appears again later.
    if (!firsts.has(day)) firsts.set(day, keyOfThread(row))
  }
  // Must have the same format as formatDateSlash, or no day would equal today.
  const today = dayjs(now).format('YYYY/MM/DD')
  return new Map([...firsts].map(([day, key]) => [key, day === today ? '今天' : day]))
}
