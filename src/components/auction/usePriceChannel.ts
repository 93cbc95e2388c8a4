import type { LoadOptions } from '@/serve/operation'
import { silentOptions } from '@/serve/request'
import { onScopeDispose, ref, shallowRef } from 'vue'
import { idleAfterMs, idleMs } from '@/platform/userInput'
import { usePage } from '@/platform/pages'
import { openSocket, type Socket } from '@/platform/socket'
import { getStorage } from '@/platform/storage'
import { auctionApi, type AuctionPrice, type AuctionPricePush, type AuctionSocketMessage } from '@/serve/auction'
import { fillNumbers } from '@/serve/fillNumbers'
import { settings } from '@/settings'
import { asTrusted, readJson } from '@/platform/records'

const heartbeatEvery = 4000
const pollEvery = 2000
const shortestWait = 500
const longestWait = 15_000

const completePrice = fillNumbers<AuctionPrice>('currentPrice', 'bidIndex', 'auctionEnd', 'rawTimeEnd', 'bidAddCnt')

function readPush(text: string): AuctionPricePush | undefined {
  const push = readJson(text, asTrusted<AuctionPricePush>)
  completePrice(push)
  return push && push.type !== 10 && push.currentPrice ? push : undefined
}

/**
 * Keeps the price of an auction up to date until its page closes. Prices are pushed over a socket. While the socket is
 * down, they are polled, unless the page is hidden or the user is away. `changed` is called with every new price.
 */
export function usePriceChannel(auctionItemId: number, changed: (price: AuctionPrice) => void) {
  const { onTop } = usePage()
  const price = shallowRef<AuctionPrice>({})
  let changes = 0
  let socket: Socket | undefined
  /** Number of the current connection. Events of earlier sockets are ignored. */
  let turn = 0
  let failures = 0
  let isClosed = false
  let retry: ReturnType<typeof setTimeout> | undefined
  let heartbeat: ReturnType<typeof setInterval> | undefined
  let polling: ReturnType<typeof setInterval> | undefined
  const isPushed = ref(false)

  function take(next: AuctionPrice) {
    changes += 1
    price.value = next
    changed(next)
  }

  /** Ignores the response if a push or a bid has changed the price meanwhile. */
  async function fetchPrice(loadOptions?: LoadOptions) {
    const before = changes
    const reply = await auctionApi.getAuctionPrice({ auctionItemId }, loadOptions)
    if (reply?.resultCode !== 200 || !reply.data || isClosed || changes !== before) return
    completePrice(reply.data)
    if (reply.data.currentPrice) take(reply.data)
    else price.value = reply.data
  }

  /** Call it before sending a bid, and the returned function with the response. That returns false if a higher bid was pushed meanwhile. */
  function awaitBid(): (result: AuctionPrice) => boolean {
    const before = changes
    return (result) => {
      completePrice(result)
      const isOvertaken = changes !== before && (result.bidIndex ?? 0) < (price.value.bidIndex ?? 0)
      if (!isOvertaken) take(result)
      return !isOvertaken
    }
  }

  function startPolling() {
    polling ??= setInterval(() => void (onTop.value && idleMs() < idleAfterMs && fetchPrice(silentOptions)), pollEvery)
  }

  function stopPolling() {
    clearInterval(polling)
    polling = undefined
  }

  const send = (message: AuctionSocketMessage) => socket?.send(JSON.stringify(message))

  function subscribe() {
    isPushed.value = true
    // The token may have changed since the last connection.
    send({ type: 1, data: { token: getStorage<string>('token') ?? '', auctionItemIds: [auctionItemId] } })
    // Only later changes are pushed, so the current price must be loaded.
    void fetchPrice(silentOptions)
    stopPolling()
    clearInterval(heartbeat)
    heartbeat = setInterval(() => {
      failures = 0
      send({ type: 9 })
    }, heartbeatEvery)
  }

  function fallBack() {
    isPushed.value = false
    clearInterval(heartbeat)
    startPolling()
  }

  /** Closes the socket. A socket that is still connecting closes itself in `onOpen`. */
  function leave() {
    turn += 1
    if (socket?.open) socket.close()
  }

  function connect() {
    if (isClosed || socket?.open) return
    clearTimeout(retry)
    leave()
    const own = turn
    const whileCurrent = (act: () => void) => () => {
      if (own === turn) act()
    }
    const opened = openSocket(settings.priceSocket, {
      onOpen: () => (own === turn ? subscribe() : opened.close()),
      onError: whileCurrent(fallBack),
      onClose: whileCurrent(() => {
        fallBack()
        retry = setTimeout(connect, Math.min(longestWait, shortestWait * 2 ** failures))
        failures += 1
      }),
      onMessage(text) {
        const push = own === turn ? readPush(text) : undefined
        if (push) take(push)
      },
    })
    socket = opened
  }

  onScopeDispose(() => {
    isClosed = true
    leave()
    clearTimeout(retry)
    clearInterval(heartbeat)
    stopPolling()
  })

  return {
    get price() {
      return price.value
    },
    /** True while the socket delivers changes. */
    get isPushed() {
      return isPushed.value
    },
    connect,
    fetchPrice,
    awaitBid,
    /** Number of price changes so far. Compare two values to see whether the price has changed in between. */
    countChanges: () => changes,
  }
}

export type PriceChannel = ReturnType<typeof usePriceChannel>
