import type { LoadOptions } from '@/serve/operation'
import { watch } from 'vue'
import { useFollowing } from '@/components/page/useFollowing'
import { usePage } from '@/platform/pages'
import { bidStanding, decisionTime, isDecided, type BidAuction } from './rules'

/** No timer runs longer, in ms. */
const furthest = 2 ** 31 - 1

/**
 * Reads an auction again until a record says how it has ended: as all else that others can change, and at once at its end
 * by the server's clock, whatever the phone's says. `look` returns false when no answer came. `isPushed`: changes arrive
 * by themselves, and only whether it was taken down is asked for.
 */
export function useAuctionFollowing(
  auction: () => BidAuction | undefined,
  look: (loadOptions: LoadOptions) => Promise<boolean>,
  isPushed = () => false,
) {
  const { onTop } = usePage()

  /** Nothing when there is nothing to ask. */
  function findTime() {
    const known = auction()
    return known && !isDecided(known) ? decisionTime(known) : undefined
  }

  /** The user may pay from another phone, or let the time to pay pass. */
  function waitsForPayment() {
    const known = auction()
    return known !== undefined && bidStanding(known) === 'toPay'
  }

  const lookNow = useFollowing(look, {
    pollWhile: () => findTime() !== undefined || waitsForPayment(),
    intervalMs: () => (isPushed() && !waitsForPayment() ? 60_000 : 5000),
  })
  watch(
    () => (onTop.value ? findTime() : undefined),
    (time, _, onCleanup) => {
      const left = (time ?? 0) - Date.now()
      if (left <= 0) return
      const timer = setTimeout(() => void lookNow(), Math.min(left, furthest))
      onCleanup(() => clearTimeout(timer))
    },
    { immediate: true },
  )
  return lookNow
}
