/*
 * Runs useOutcome on fake timers to check when it asks, how its pauses grow and when it stops. The
 * auction ends 5 s after opening by the server's clock; the fake ask records its time and, while
 * answers is true, renews readAt, which is what makes the auction decided.
 */
import { effectScope, ref, shallowRef } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { globalData } from '@/utils/globalData'
import { isDecided, type EndingAuction } from './rules'
import { useOutcome } from './useOutcome'

const page = vi.hoisted(() => ({ onTop: { value: true } }))
vi.mock('@/platform/pages', () => ({ usePage: () => page }))

beforeEach(() => void vi.useFakeTimers({ now: 1_800_000_000_000 }))
afterEach(() => {
  vi.useRealTimers()
  globalData.serverTimeOffset = 0
})

/** An auction that ends in 5 s. `answers`: whether somebody answers. */
function open(offset: number) {
  globalData.serverTimeOffset = offset
  // useOutcome takes onTop out of the page once, so the ref must be in place before it runs.
  page.onTop = ref(true)
  const now = Date.now()
  // The end is in seconds of the server's clock, hence the offset. With -60 000 it lies 55 s in
  // the phone's past, so comparing it with Date.now() alone would ask at once.
  const auction = shallowRef<EndingAuction>({ auctionEnd: (now + offset) / 1000 + 5, readAt: now })
  const phone = { answers: true, asked: [] as number[] }
  const scope = effectScope()
  scope.run(() =>
    useOutcome(
      () => auction.value,
      async () => {
        phone.asked.push(Date.now() - now)
        if (phone.answers) auction.value = { ...auction.value, readAt: Date.now() }
      },
    ),
  )
  return { auction, phone, leave: () => scope.stop() }
}

test.each([
  ['keeps the time', 0],
  ['runs fast', -60_000],
  ['runs slow', 60_000],
])("how it ended is asked once, after its end by the server's clock, on a phone that %s", async (_, offset) => {
  const { auction, phone, leave } = open(offset)
  await vi.advanceTimersByTimeAsync(5900)
  expect(phone.asked, 'not before the last bids are in').toEqual([])
  await vi.advanceTimersByTimeAsync(60_000)
  expect([phone.asked, isDecided(auction.value)]).toEqual([[6000], true])
  leave()
})

test('a failure never ends the asking, which takes its time, and rests while the page is covered', async () => {
  const { auction, phone, leave } = open(0)
  phone.answers = false
  await vi.advanceTimersByTimeAsync(300_000)
  // The pause doubles after each ask: 6 + 1, 7 + 2, 9 + 4 s. It stops growing at 30 s, which makes
  // 14 asks in the 300 s.
  expect(phone.asked.slice(0, 4)).toEqual([6000, 7000, 9000, 13_000])
  expect(phone.asked.length).toBeLessThan(16)
  page.onTop.value = false
  const before = phone.asked.length
  await vi.advanceTimersByTimeAsync(300_000)
  expect(phone.asked.length).toBe(before)
  // Uncovering the page starts the wait afresh with no pause, and the decision time has passed, so
  // one ask follows at once.
  phone.answers = page.onTop.value = true
  await vi.advanceTimersByTimeAsync(10)
  expect([phone.asked.length, isDecided(auction.value)]).toEqual([before + 1, true])
  leave()
  expect(vi.getTimerCount()).toBe(0)
})
