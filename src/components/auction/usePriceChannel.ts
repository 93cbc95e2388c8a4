import type { LoadOptions } from '@/serve/operation'
import { silentOptions } from '@/serve/request'
import { onScopeDispose, ref, shallowRef } from 'vue'
import { idleAfterMs, idleMs } from '@/platform/userInput'
import { usePage } from '@/platform/pages'
import { openSocket, type Socket } from '@/platform/socket'
import { getStorage } from '@/platform/storage'
import { auctionApi, type AuctionDetail, type AuctionPrice, type AuctionPricePush, type AuctionSocketMessage } from '@/serve/auction'
import { fillNumbers } from '@/serve/fillNumbers'
import { settings } from '@/settings'
import { asTrusted, readJson } from '@/platform/records'

const heartbeatMs = 4000
const pollIntervalMs = 2000
const minRetryMs = 500
const maxRetryMs = 15_000
/** A push may arrive this much later than a response with the same price. */
const pushDelayMs = 1500

const completePrice = fillNumbers<AuctionPrice>('currentPrice', 'bidIndex', 'auctionEnd', 'rawTimeEnd', 'bidAddCnt')

function readPush(text: string): AuctionPricePush | undefined {
  const push = readJson(text, asTrusted<AuctionPricePush>)
  completePrice(push)
  return push && push.type !== 10 && push.currentPrice ? push : undefined
}

/**
 * Keeps the price of an auction up to date until its page closes. Prices are pushed over a socket. While the socket is
 * down, they are polled, unless the page is hidden or the user is away. `changed` is called with every new price above 0.
 */
export function usePriceChannel(auctionItemId: number, changed: (price: AuctionPrice) => void) {
  const { onTop } = usePage()
  const price = shallowRef<AuctionPrice>({})
  let changes = 0
  let pushes = 0
  let pendingRequests = 0
  let socket: Socket | undefined
  /** Number of the current connection. Events of earlier sockets are ignored. */
  let connectionId = 0
  let failures = 0
  let isClosed = false
  let retry: ReturnType<typeof setTimeout> | undefined
  let heartbeat: ReturnType<typeof setInterval> | undefined
  let polling: ReturnType<typeof setInterval> | undefined
  let pushCheck: ReturnType<typeof setTimeout> | undefined
  const isPushed = ref(false)

  function setPrice(next: AuctionPrice) {
    changes += 1
    price.value = next
    changed(next)
  }

  /** Ignores the response if a push or a bid has changed the price meanwhile. Returns false when the request failed. */
  async function fetchPrice(loadOptions?: LoadOptions): Promise<boolean> {
    const before = changes
    pendingRequests += 1
    const reply = await auctionApi.getAuctionPrice({ auctionItemId }, loadOptions).finally(() => (pendingRequests -= 1))
    if (reply?.resultCode !== 200) return false
    if (!reply.data || isClosed || changes !== before) return true
    completePrice(reply.data)
    if (reply.data.currentPrice) setPrice(reply.data)
    else price.value = reply.data
    return true
  }

  /**
   * Compares the price with the auction's record, which was loaded after the last push. If they differ, loads the price, and
   * reconnects unless the socket delivers it too: after a change of networks, a dead socket can stay open. Returns false when
   * the request failed.
   */
  async function comparePrice({ price: loadedPrice, currBidIndex }: Pick<AuctionDetail, 'price' | 'currBidIndex'>): Promise<boolean> {
    const { currentPrice, bidIndex } = price.value
    const isSame = (!currentPrice || loadedPrice === currentPrice) && (!currBidIndex || currBidIndex === bidIndex)
    if (isSame || !isPushed.value || pendingRequests > 0) return true
    const [id, pushesBefore] = [connectionId, pushes]
    const isLoaded = await fetchPrice(silentOptions)
    if (price.value.currentPrice === currentPrice && price.value.bidIndex === bidIndex) return isLoaded
    clearTimeout(pushCheck)
    pushCheck = setTimeout(() => id === connectionId && pushes === pushesBefore && reconnect(), pushDelayMs)
    return isLoaded
  }

  /** Call it before sending a bid. Pass the response to the returned function, which returns false if a higher bid was pushed meanwhile. */
  function awaitBid(): (result: AuctionPrice) => boolean {
    const before = changes
    return (result) => {
      completePrice(result)
      const isOvertaken = changes !== before && (result.bidIndex ?? 0) < (price.value.bidIndex ?? 0)
      if (!isOvertaken) setPrice(result)
      return !isOvertaken
    }
  }

  function startPolling() {
    polling ??= setInterval(
      () => void (onTop.value && idleMs() < idleAfterMs && !pendingRequests && fetchPrice(silentOptions)),
      pollIntervalMs,
    )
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
    }, heartbeatMs)
  }

  function startFallback() {
    isPushed.value = false
    clearInterval(heartbeat)
    startPolling()
  }

  /** Closes the socket. A socket that is still connecting closes itself in `onOpen`. */
  function disconnect() {
    connectionId += 1
    if (socket?.open) socket.close()
  }

  function connect() {
    if (isClosed || socket?.open) return
    clearTimeout(retry)
    disconnect()
    const id = connectionId
    const whileCurrent = (act: () => void) => () => {
      if (id === connectionId) act()
    }
    const opened = openSocket(settings.priceSocket, {
      onOpen: () => (id === connectionId ? subscribe() : opened.close()),
      onError: whileCurrent(startFallback),
      onClose: whileCurrent(() => {
        startFallback()
        retry = setTimeout(connect, Math.min(maxRetryMs, minRetryMs * 2 ** failures))
        failures += 1
      }),
      onMessage(text) {
        const push = id === connectionId ? readPush(text) : undefined
        if (!push) return
        pushes += 1
        // A late push can be older than a price that was loaded.
        if (!push.bidIndex || push.bidIndex >= (price.value.bidIndex ?? 0)) setPrice(push)
      },
    })
    socket = opened
  }

  function reconnect() {
    disconnect()
    startFallback()
    connect()
  }

  onScopeDispose(() => {
    isClosed = true
    disconnect()
    clearTimeout(retry)
    clearInterval(heartbeat)
    clearTimeout(pushCheck)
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
    comparePrice,
    awaitBid,
    /** Number of price changes so far. Compare two values to see whether the price has changed in between. */
    countChanges: () => changes,
  }
}

export type PriceChannel = ReturnType<typeof usePriceChannel>
