import type { LoadOptions } from '@/serve/operation'
import { silentOptions } from '@/serve/request'
import { onScopeDispose, ref, shallowRef } from 'vue'
import { idleAfterMs, idleMs } from '@/platform/fingers'
import { usePage } from '@/platform/pages'
import { openSocket, type Socket } from '@/platform/socket'
import { getStorage } from '@/platform/storage'
import { auctionApi, type AuctionPrice, type AuctionPricePush, type AuctionSocketMessage } from '@/serve/auction'
import { settings } from '@/settings'
import { asTrusted, readJson } from '@/platform/records'

const heartbeatEvery = 4000
const pollEvery = 2000
const shortestWait = 500
const longestWait = 15_000

function readPush(text: string): AuctionPricePush | undefined {
  const push = readJson(text, asTrusted<AuctionPricePush>)
  return push && push.type !== 10 && push.currentPrice ? push : undefined
}

/**
 * Keeps the price of one auction current until its page closes: pushed over a socket, asked for every two seconds while the socket is down and somebody looks.
 * `changed` hears of every new price that says more than "nobody has bid yet".
 */
export function usePriceChannel(auctionItemId: number, changed: (price: AuctionPrice) => void) {
  const { onTop } = usePage()
  const price = shallowRef<AuctionPrice>({})
  let changes = 0
  let socket: Socket | undefined
  /** Events of a socket from an earlier turn say nothing any more. */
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

  /** A reply that was overtaken by a push or a bid would bring an old price back. */
  async function fetchPrice(loadOptions?: LoadOptions) {
    const before = changes
    const reply = await auctionApi.getAuctionPrice({ auctionItemId }, loadOptions)
    if (reply?.resultCode !== 200 || !reply.data || isClosed || changes !== before) return
    if (reply.data.currentPrice) take(reply.data)
    else price.value = reply.data
  }

  /** Call before a bid goes out, and what it returns with the answer: false when somebody else has bid more by then. */
  function awaitBid(): (result: AuctionPrice) => boolean {
    const before = changes
    return (result) => {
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
    // It may have been renewed since the last socket.
    send({ type: 1, data: { token: getStorage<string>('token') ?? '', auctionItemIds: [auctionItemId] } })
    // Only changes are pushed: what happened before the subscription has to be asked for.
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

  /** One that is still being opened closes itself once it is. */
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
    /** Each change arrives by itself. */
    get isPushed() {
      return isPushed.value
    },
    connect,
    fetchPrice,
    awaitBid,
    /** Counts the changes: tells whether a price came in while something else was loading. */
    countChanges: () => changes,
  }
}

export type PriceChannel = ReturnType<typeof usePriceChannel>
