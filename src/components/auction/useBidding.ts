import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { auctionApi } from '@/serve/auction'
import { isUnanswered } from '@/serve/operation'
import { formatThousands } from '@/utils/money'
import { createSingleFlight, createThrottle } from '@/utils/timing'
import { eraseKey, pressKey, type BidAmount } from './bidAmount'
import type { PriceChannel } from './usePriceChannel'

interface Options {
  auctionItemId: number
  channel: PriceChannel
  isOver: () => boolean
  /** After a bid that counted; somebody may have bid more before. */
  placed: (isLeading: boolean) => void
  /** The price is no longer what the user saw, or the auction itself. */
  refused: () => unknown
}

const sayCounted = (price: number) => `您的出价￥${formatThousands(price)}已经生效`

/** From the first key to the server's answer. Nothing is sent before the amount has been confirmed, and never twice. */
export function useBidding({ auctionItemId, channel, isOver, placed, refused }: Options) {
  const amount = shallowRef<BidAmount>(0)
  const isConfirming = ref(false)
  /** What is to be said about the last bid. */
  const message = ref('')
  /** A bid that got no answer: nobody knows whether it counted before a price tells. */
  let unanswered = 0

  watch(
    () => channel.price,
    (price, before) => {
      const hasCounted = unanswered > 0 && Number(price.lastBidPrice) === unanswered
      if (unanswered) message.value = hasCounted ? sayCounted(unanswered) : '暂未查到这次出价，请核对最新价格后再决定'
      // "You lead" must not stay when somebody else does.
      else if (price.isMeWinner !== before.isMeWinner) message.value = ''
      if (!hasCounted) return
      unanswered = 0
      placed(price.isMeWinner !== false)
    },
    { flush: 'sync' },
  )

  function startAgain() {
    amount.value = 0
    isConfirming.value = false
  }

  function confirmAmount(chosen: BidAmount) {
    if (isOver()) return
    const price = Number(chosen)
    if (!price) {
      toast('请输入您的出价')
      return
    }
    amount.value = price
    isConfirming.value = true
    bid.cancel()
  }

  async function findOut(price: number) {
    unanswered = price
    message.value = '没有收到回复，这次出价可能已经生效'
    await channel.fetchPrice()
    toast(message.value, { duration: 3000 })
  }

  const send = createSingleFlight(async () => {
    const newBidPrice = Number(amount.value)
    if (!(newBidPrice > 0) || !isConfirming.value) return
    unanswered = 0
    const take = channel.awaitBid()
    // The device's own clock, not the corrected one: the backend compares the two.
    const reply = await auctionApi.auctionNewBid({ auctionItemId, newBidPrice, timestamp: Date.now() })
    const hasCounted = reply?.resultCode === 200
    if (!reply || isUnanswered(reply)) await findOut(newBidPrice)
    else if (hasCounted && reply.data) {
      // What an overtaken answer says about the lead is no longer true.
      message.value = take(reply.data) ? (reply.data.message ?? '') : ''
    } else if (hasCounted) {
      await channel.fetchPrice()
      message.value = sayCounted(newBidPrice)
    } else if (reply.resultCode === 500) await Promise.all([channel.fetchPrice(), refused()])
    else return
    startAgain()
    if (hasCounted) placed(channel.price.isMeWinner !== false)
  })

  /** A burst of taps is one bid; a new confirmation is a new one. */
  const bid = createThrottle(() => void send(), 1000)

  /** A bid that is on its way keeps its question, and its amount in it. */
  const unlessSending =
    <Arguments extends unknown[]>(act: (...args: Arguments) => void) =>
    (...args: Arguments) => {
      if (!send.busy) act(...args)
    }

  return reactive({
    amount,
    /** The question is open. */
    isConfirming: computed({ get: () => isConfirming.value, set: unlessSending((isOpen: boolean) => (isConfirming.value = isOpen)) }),
    message,
    isSending: computed(() => send.busy),
    press: unlessSending((key: string) => (amount.value = pressKey(amount.value, key))),
    erase: unlessSending(() => (amount.value = eraseKey(amount.value))),
    confirmAmount: unlessSending(confirmAmount),
    cancel: unlessSending(startAgain),
    bid,
  })
}

export type Bidding = ReturnType<typeof useBidding>
