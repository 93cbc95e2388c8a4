/*
 * Drives usePriceChannel with fake sockets, fake timers and stubbed price requests, to check which
 * source of a price wins and when the channel polls, reconnects or replaces its socket. Sockets
 * are collected in the order they were opened, and a test plays the server through the event
 * handlers the channel passed in. Stopping the effect scope stands for closing the page.
 */
import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { SocketEvents } from '@/platform/socket'
import { auctionApi } from '@/serve/auction'
import { answer, hold } from '@/test-answers'
import { usePriceChannel } from './usePriceChannel'

const sockets = vi.hoisted((): { events: SocketEvents; open: boolean; sent: string[]; close(): void }[] => [])

vi.mock('@/platform/socket', () => ({
  openSocket(_url: string, events: SocketEvents) {
    const socket = {
      events,
      open: false,
      sent: [] as string[],
      send: (text: string) => void socket.sent.push(text),
      // Closing only clears the flag and reports no onClose, so a close by the channel itself
      // starts no retry here.
      close: () => void (socket.open = false),
    }
    sockets.push(socket)
    return socket
  },
}))

const page = vi.hoisted(() => ({ onTop: { value: true } }))
vi.mock('@/platform/pages', () => ({ usePage: () => page }))

function openChannel() {
  const prices = hold(auctionApi.getAuctionPrice)
  const scope = effectScope()
  const seen: (number | undefined)[] = []
  const channel = scope.run(() => usePriceChannel(7, ({ currentPrice }) => void seen.push(currentPrice)))
  if (!channel) throw new Error('no channel')
  return { channel, prices, seen, leave: () => scope.stop() }
}

/**
 * Reports the socket as open, which makes the channel subscribe and load the price. Calling it
 * again for the same socket does both once more. The returned open flag is a copy; later states
 * must be read from sockets.
 */
function open(index: number) {
  const socket = sockets[index]
  if (!socket) throw new Error(`no socket ${index}`)
  socket.open = true
  socket.events.onOpen?.()
  return {
    ...socket,
    push: (push: object) => socket.events.onMessage?.(JSON.stringify(push)),
    // The flag is cleared before the event, since connect does nothing while the current socket is
    // open.
    drop: () => ((socket.open = false), socket.events.onClose?.()),
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  // Emptied in place, because the mock holds this same array; each test then counts its sockets
  // from 0.
  sockets.length = 0
})
afterEach(() => void vi.useRealTimers())

test('pushes change the price, and an older response does not restore the old one', async () => {
  const { channel, prices, seen, leave } = openChannel()
  channel.connect()
  const socket = open(0)
  // Taken before any push, so the push of bid 5 counts as a change made while the bid was on its
  // way. The response with bid 4 is then overtaken.
  const takeBid = channel.awaitBid()
  socket.push({ type: 10, currentPrice: 1 })
  socket.push({ currentPrice: 0 })
  socket.events.onMessage?.('no record')
  socket.push({ currentPrice: 30, bidIndex: 5 })
  await prices.release({ currentPrice: 20, bidIndex: 3 })
  expect(takeBid({ currentPrice: 25, bidIndex: 4 }), 'a newer push wins').toBe(false)
  expect([channel.price.currentPrice, seen]).toEqual([30, [30]])

  // A response without a price above 0 still replaces the record, here with new nextMinPrice, but
  // is not reported, so seen stays at [30].
  void channel.fetchPrice()
  await prices.release({ currentPrice: 0, nextMinPrice: [1] })
  expect([channel.price.nextMinPrice, seen]).toEqual([[1], [30]])
  leave()
})

// Compared as text, "10" sorts before "9" and the accepted bid would seem overtaken. Both records
// are turned into numbers first.
test('the tenth bid follows the ninth, although the backend sends numbers as text', () => {
  const { channel, leave } = openChannel()
  channel.connect()
  const takeBid = channel.awaitBid()
  open(0).push({ currentPrice: '90', bidIndex: '9' })
  expect(takeBid(JSON.parse('{"currentPrice":"100","bidIndex":"10"}'))).toBe(true)
  expect(channel.price.currentPrice).toBe(100)
  leave()
})

test('while the socket is down the price is polled, and the socket reconnects until the page closes', async () => {
  const { channel, leave } = openChannel()
  const sent = answer(auctionApi.getAuctionPrice)
  channel.connect()
  // A second connection before the first is open: only the newer one is used.
  channel.connect()
  open(1)
  // The older socket opens last. Its connection number is outdated, so the channel closes it and
  // ignores its push and its drop.
  const late = open(0)
  expect([sockets[0]?.open, sockets[1]?.open]).toEqual([false, true])
  late.push({ currentPrice: 99 })
  late.drop()
  expect(channel.price).toEqual({})
  await vi.advanceTimersByTimeAsync(4000)
  expect([sockets[1]?.sent.at(-1), sent.length]).toEqual(['{"type":9}', 1])

  // Opening again sends the second request. After the drop, a third socket follows in 500 ms, and
  // as it stays unopened, polls at 2 s and 4 s make four requests.
  open(1).drop()
  await vi.advanceTimersByTimeAsync(4100)
  expect([sockets.length, sent.length]).toEqual([3, 4])
  page.onTop.value = false
  await vi.advanceTimersByTimeAsync(6000)
  expect(sent.length, 'no polling while the page is hidden').toBe(4)
  page.onTop.value = true
  open(2)
  await vi.advanceTimersByTimeAsync(6000)
  expect(sent.length, 'one request when the socket opened, no polling after it').toBe(5)

  // Opening sends the sixth request. The drop schedules a retry and polling, and leaving must
  // cancel both.
  open(2).drop()
  leave()
  await vi.advanceTimersByTimeAsync(60_000)
  expect([sockets.length, sent.length]).toEqual([3, 6])
})

test('a socket that does not push a loaded price is replaced, but not one whose push comes a moment later', async () => {
  const { channel, leave } = openChannel()
  const current = { currentPrice: 10, bidIndex: 1 }
  // A copy for each response, so that changing current later does not alter the price the channel
  // already holds.
  answer(auctionApi.getAuctionPrice, () => ({ ...current }))
  /** The auction's record shows a bid that was not pushed. */
  async function findBid(bidIndex: number) {
    Object.assign(current, { currentPrice: 10 * bidIndex, bidIndex })
    await channel.comparePrice({ price: 10 * bidIndex, currBidIndex: bidIndex })
    expect(channel.price.currentPrice).toBe(10 * bidIndex)
  }
  channel.connect()
  const { push } = open(0)
  await vi.advanceTimersByTimeAsync(100)
  await findBid(3)
  // Too old to change the price, yet it proves that the socket still delivers, so the check 1.5 s
  // after the loaded price does not reconnect.
  push({ currentPrice: 20, bidIndex: 2 })
  expect(channel.price.currentPrice, 'an older push').toBe(30)
  await vi.advanceTimersByTimeAsync(20_000)
  await channel.comparePrice({ price: 30, currBidIndex: 3 })
  await vi.advanceTimersByTimeAsync(20_000)
  expect(sockets).toHaveLength(1)

  await findBid(4)
  // No push followed bid 4, so after 1.5 s the silent socket is closed and a second one opened.
  await vi.advanceTimersByTimeAsync(2000)
  expect([sockets.length, sockets[0]?.open]).toEqual([2, false])
  open(1)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(sockets).toHaveLength(2)
  leave()
  // Heartbeat, polling, retry and push check must all end with the scope.
  expect(vi.getTimerCount()).toBe(0)
})
