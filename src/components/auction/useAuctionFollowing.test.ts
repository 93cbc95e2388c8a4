/*
 * Runs `useAuctionFollowing` on fake timers against a small backend that records when it was
 * asked. `open` sets the clock offset and the visible page before it starts the composable,
 * because both are read from then on. Each test must call `leave`, which stops the scope and with
 * it the timers.
 */
import { effectScope, ref, shallowRef } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { SaleStatus } from '@/serve/records/order'
import { globalData } from '@/utils/globalData'
import { isDecided, type EndingAuction } from './rules'
import { useAuctionFollowing } from './useAuctionFollowing'

/**
 * Mocks are set up before the imports run, so `ref` is not available here. `open` puts a real ref
 * in place, which the watcher can follow.
 */
const page = vi.hoisted(() => ({ onTop: { value: true } }))
vi.mock('@/platform/pages', () => ({ usePage: () => page }))

beforeEach(() => void vi.useFakeTimers({ now: 1_800_000_000_000 }))
afterEach(() => {
  vi.useRealTimers()
  globalData.serverTimeOffset = 0
})

/** An auction that ends in 7 s, or later. */
function open(offset: number, { endsIn = 7, isPushed = false } = {}) {
  globalData.serverTimeOffset = offset
  page.onTop = ref(true)
  const now = Date.now()
  // The end is given by the server's clock, so with any offset it comes 7 s from now, and the
  // final result 1 s later.
  const auction = shallowRef<EndingAuction>({ auctionEnd: (now + offset) / 1000 + endsIn, readAt: now })
  const backend = { answers: true, orderStatus: 0, asked: [] as number[] }
  const scope = effectScope()
  scope.run(() =>
    useAuctionFollowing(
      () => auction.value,
      async () => {
        backend.asked.push(Date.now() - now)
        // A shallow ref notices only a new object, not a changed field.
        if (backend.answers) auction.value = { ...auction.value, orderStatus: backend.orderStatus, readAt: Date.now() }
        return backend.answers
      },
      () => isPushed,
    ),
  )
  return { auction, backend, leave: () => scope.stop() }
}

test.each([
  ['is right', 0],
  ['is fast', -60_000],
  ['is slow', 60_000],
])("the result is loaded once, right after the end by the server's clock, on a phone whose clock %s", async (_, offset) => {
  const { auction, backend, leave } = open(offset)
  await vi.advanceTimersByTimeAsync(60_000)
  // The poll at 5 s comes before the end, so its data isn't final. The request at 8 s (7 s plus 1
  // s for late bids) is, and nothing is asked in the remaining 52 s.
  expect([backend.asked, isDecided(auction.value)]).toEqual([[5000, 8000], true])
  leave()
})

test("a timer that fires early by the phone's clock does not load a result that is not final yet", async () => {
  const { auction, backend, leave } = open(0)
  // With the clock set back by 500 ms, the timer for 8000 fires at 7500. A request then would not
  // be final, so the remaining 500 ms are waited for as well.
  vi.setSystemTime(Date.now() - 500)
  await vi.advanceTimersByTimeAsync(9000)
  expect([backend.asked, isDecided(auction.value)]).toEqual([[4500, 8000], true])
  leave()
})

test('a running auction that is removed is noticed', async () => {
  const { auction, backend, leave } = open(0)
  backend.orderStatus = SaleStatus.removed
  await vi.advanceTimersByTimeAsync(5000)
  // The removed status decides the auction at once, although the data was read 3 s before the
  // decision time.
  expect(isDecided(auction.value)).toBe(true)
  leave()
})

test('the result is requested until it arrives, but not while another page covers this one', async () => {
  const { auction, backend, leave } = open(0)
  page.onTop.value = false
  await vi.advanceTimersByTimeAsync(60_000)
  expect(backend.asked).toEqual([])
  backend.answers = false
  page.onTop.value = true
  await vi.advanceTimersByTimeAsync(10_000)
  backend.answers = true
  await vi.advanceTimersByTimeAsync(20_000)
  // The decision time passed while the page was covered, so no timer is set for it and polling
  // alone fetches the result.
  expect([backend.asked.slice(0, 2), isDecided(auction.value)]).toEqual([[60_000, 65_000], true])
  leave()
  expect(vi.getTimerCount()).toBe(0)
})

test('beside the socket an auction is loaded every 20 s, and every 5 s around its end, although nobody touches the screen', async () => {
  const { auction, backend, leave } = open(0, { endsIn: 600, isPushed: true })
  const count = async (seconds: number) => {
    backend.asked.length = 0
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    return backend.asked.length
  }
  expect(await count(100)).toBe(5)
  // The final phase starts 120 s before the decision time of 601 s, thus at 481 s. Until 480 s the
  // interval is 20 s, which makes 19 requests here.
  expect(await count(380)).toBe(19)
  expect(await count(120)).toBeGreaterThanOrEqual(23)
  backend.answers = false
  // These 2 s include the decision time, so the request for the result fails.
  await count(2)
  backend.answers = true
  await count(5)
  expect(isDecided(auction.value), 'a failed request for the result is repeated after 5 s').toBe(true)
  leave()
  expect(vi.getTimerCount()).toBe(0)
})
