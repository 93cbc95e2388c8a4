import { computed, onScopeDispose, watch } from 'vue'
import { getMeasuredTimeOffset } from '@/utils/clock'
import type { PriceChannel } from './usePriceChannel'

/** The last bids may still be on their way in when the end is reached, in ms. */
const lateBids = 1000
/** Then the price that a return of the page or the network asks for has to do. */
const lastPause = 16_000

/**
 * True once it is certain who has won: by a price that was asked for past the end. The server's clock counts, also where
 * countdowns follow the phone's: on a phone that runs fast, a rival may still bid.
 */
export function useOutcome(auction: () => { auctionEnd: number } | undefined, isOver: () => boolean, channel: PriceChannel) {
  /** By the phone's clock, as `askedAt`. */
  const decided = computed(() => (auction()?.auctionEnd ?? Infinity) * 1000 + lateBids - getMeasuredTimeOffset())
  const isCertain = computed(() => channel.askedAt >= decided.value)
  let timer: ReturnType<typeof setTimeout> | undefined

  function ask(pause = lateBids) {
    clearTimeout(timer)
    if (!isOver() || isCertain.value || pause > lastPause) return
    timer = setTimeout(
      async () => {
        if (!isCertain.value) await channel.fetchPrice()
        ask(2 * pause)
      },
      Math.min(Math.max(pause, decided.value - Date.now()), 2 ** 31 - 1),
    )
  }

  watch([isOver, decided], () => ask(), { immediate: true })
  onScopeDispose(() => clearTimeout(timer))
  return isCertain
}
