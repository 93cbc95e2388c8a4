import type { LoadOptions } from '@/serve/operation'
import { watch } from 'vue'
import { useAutoRefresh } from '@/components/page/useAutoRefresh'
import { usePage } from '@/platform/pages'
import { bidStanding, decisionTime, isDecided, type BidAuction } from './rules'

/** The longest delay that `setTimeout` accepts. */
const maxTimeoutMs = 2 ** 31 - 1

/** This long before and after its end, an auction is polled quickly, even if the user only watches. */
const finalPhaseMs = 120_000

/** Returns a function that cancels the call. */
function callAt(time: number, call: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>
  // Timers can fire early by the phone's clock, and a result that was requested too early isn't final.
  const wait = () => {
    const delayMs = time - Date.now()
    if (delayMs > 0) timer = setTimeout(wait, Math.min(delayMs, maxTimeoutMs))
    else call()
  }
  wait()
  return () => clearTimeout(timer)
}

/**
 * Polls an auction until its result is final, and loads it as its final phase begins and right after its end by the server's clock.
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

  function isInFinalPhase() {
    const known = auction()
    return known !== undefined && Math.abs(decisionTime(known) - Date.now()) <= finalPhaseMs
  }

  const refresh = useAutoRefresh(load, {
    pollWhile: () => findResultTime() !== undefined || waitsForPayment(),
    intervalMs() {
      if (isInFinalPhase()) return 5000
      return isPushed() && !waitsForPayment() ? 20_000 : undefined
    },
    pollWhileAway: isInFinalPhase,
  })
  watch(
    () => (onTop.value ? findResultTime() : undefined),
    (time, _, onCleanup) => {
      if (!time) return
      const moments = [time - finalPhaseMs, time].filter((moment) => moment > Date.now())
      const stops = moments.map((moment) => callAt(moment, () => void refresh()))
      onCleanup(() => stops.forEach((stop) => stop()))
    },
    { immediate: true },
  )
  return refresh
}
