import type { LoadOptions } from '@/serve/operation'
import { watch } from 'vue'
import { useAutoRefresh } from '@/components/page/useAutoRefresh'
import { usePage } from '@/platform/pages'
import { bidStanding, decisionTime, isDecided, type BidAuction } from './rules'

/** The longest delay that `setTimeout` accepts. */
const maxTimeoutMs = 2 ** 31 - 1

/** This long before and after its end, an auction is polled every 5 s. */
const finalPhaseMs = 120_000

/**
 * Polls an auction until its result is final, and loads it once more right after its end by the server's clock.
 * `load` loads the auction and returns false on failure. While `isPushed` returns true, prices arrive over the socket,
 * and polling is slower: it notices a socket that has stopped delivering, a deposit paid elsewhere, or a removed auction.
 */
export function useAuctionFollowing(
  auction: () => BidAuction | undefined,
  load: (loadOptions: LoadOptions) => Promise<boolean>,
  isPushed = () => false,
) {
  const { onTop } = usePage()

  /** When to load the result; undefined if it is known already. */
  function findResultTime() {
    const known = auction()
    return known && !isDecided(known) ? decisionTime(known) : undefined
  }

  /** The user may pay on another phone, or miss the deadline: the order still needs polling. */
  function waitsForPayment() {
    const known = auction()
    return known !== undefined && bidStanding(known) === 'toPay'
  }

  function intervalMs() {
    const known = auction()
    if (!known) return undefined
    const untilFinalPhaseMs = Math.abs(decisionTime(known) - Date.now()) - finalPhaseMs
    if (untilFinalPhaseMs <= 0) return 5000
    return isPushed() && !waitsForPayment() ? Math.min(Math.max(untilFinalPhaseMs, 5000), 20_000) : undefined
  }

  const refresh = useAutoRefresh(load, {
    pollWhile: () => findResultTime() !== undefined || waitsForPayment(),
    intervalMs,
    // Watching an auction needs no touch.
    pollWhileAway: true,
  })
  watch(
    () => (onTop.value ? findResultTime() : undefined),
    (time, _, onCleanup) => {
      if (!time || time <= Date.now()) return
      let timer: ReturnType<typeof setTimeout>
      // Timers can fire early by the phone's clock, and a result that was requested too early isn't final.
      const wait = () => {
        const delayMs = time - Date.now()
        if (delayMs > 0) timer = setTimeout(wait, Math.min(delayMs, maxTimeoutMs))
        else void refresh()
      }
      wait()
      onCleanup(() => clearTimeout(timer))
    },
    { immediate: true },
  )
  return refresh
}
