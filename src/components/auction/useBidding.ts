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
  /** Called after an accepted bid. `isLeading` is false when somebody has bid more meanwhile. */
  placed: (isLeading: boolean) => void
  /** Called after a refused bid: the auction has changed and must be loaded again. */
  refused: () => unknown
}

const acceptedText = (price: number) => `您的出价￥${formatThousands(price)}已经生效`

/** Entering, confirming and sending a bid. Only confirmed amounts are sent, and each only once. */
export function useBidding({ auctionItemId, channel, isOver, placed, refused }: Options) {
  const amount = shallowRef<BidAmount>(0)
  const isConfirming = ref(false)
  /** Message about the last bid. */
  const message = ref('')
  /** Amount of a bid without a response, or 0. The next price shows whether the bid was accepted. */
  let unanswered = 0

  watch(
    () => channel.price,
    (price, before) => {
      const isAccepted = unanswered > 0 && Number(price.lastBidPrice) === unanswered
      if (unanswered) message.value = isAccepted ? acceptedText(unanswered) : '暂未查到这次出价，请核对最新价格后再决定'
      // Removes an outdated "you lead".
      else if (price.isMeWinner !== before.isMeWinner) message.value = ''
      if (!isAccepted) return
      unanswered = 0
      placed(price.isMeWinner !== false)
    },
    { flush: 'sync' },
  )

  function reset() {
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

  async function lookUpBid(price: number) {
    unanswered = price
    message.value = '没有收到回复，这次出价可能已经生效'
    await channel.fetchPrice()
    toast(message.value, { duration: 3000 })
  }

  const send = createSingleFlight(async () => {
    const newBidPrice = Number(amount.value)
    if (!(newBidPrice > 0) || !isConfirming.value) return
    unanswered = 0
    const applyResult = channel.awaitBid()
    // The uncorrected phone time: the backend compares it with its own.
    const reply = await auctionApi.auctionNewBid({ auctionItemId, newBidPrice, timestamp: Date.now() })
    const isAccepted = reply?.resultCode === 200
    if (!reply || isUnanswered(reply)) await lookUpBid(newBidPrice)
    else if (isAccepted && reply.data) {
      // After a higher bid, the message of this response is outdated.
      message.value = applyResult(reply.data) ? (reply.data.message ?? '') : ''
    } else if (isAccepted) {
      await channel.fetchPrice()
      message.value = acceptedText(newBidPrice)
    } else if (reply.resultCode === 500) await Promise.all([channel.fetchPrice(), refused()])
    else return
    reset()
    if (isAccepted) placed(channel.price.isMeWinner !== false)
  })

  /** Several quick taps send one bid. A new confirmation resets the throttle. */
  const bid = createThrottle(() => void send(), 1000)

  /** Ignores calls while a bid is being sent, so that the confirmation stays open with its amount. */
  const unlessSending =
    <Arguments extends unknown[]>(act: (...args: Arguments) => void) =>
    (...args: Arguments) => {
      if (!send.busy) act(...args)
    }

  return reactive({
    amount,
    /** The confirmation dialog is open. */
    isConfirming: computed({ get: () => isConfirming.value, set: unlessSending((isOpen: boolean) => (isConfirming.value = isOpen)) }),
    message,
    isSending: computed(() => send.busy),
    press: unlessSending((key: string) => (amount.value = pressKey(amount.value, key))),
    erase: unlessSending(() => (amount.value = eraseKey(amount.value))),
    confirmAmount: unlessSending(confirmAmount),
    cancel: unlessSending(reset),
    bid,
  })
}

export type Bidding = ReturnType<typeof useBidding>
