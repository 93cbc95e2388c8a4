import { computed, onScopeDispose, reactive, ref } from 'vue'
import { everySecond, nowInSeconds } from '@/components/countdown/countdown'
import { bidStanding, countdownEnd, describeDelay, isAuctionOver, isDecided, isDelayed, type AuctionTimes, type BidAuction } from './rules'

type TimedAuction = AuctionTimes & BidAuction & { bidAddCnt?: number }

/** An auction against the server's clock: how long it runs, and how the user stands in it. It changes on the same second as every countdown. */
export function useAuctionClock(auction: () => TimedAuction | undefined) {
  const seconds = ref(nowInSeconds())
  onScopeDispose(everySecond((now) => (seconds.value = now)))

  const read = <Value>(rule: (auction: TimedAuction, now: number) => Value, otherwise: Value) =>
    computed(() => {
      const known = auction()
      // No phone's clock brings back what has ended.
      return known ? rule(known, isDecided(known) ? Infinity : seconds.value * 1000) : otherwise
    })

  return reactive({
    /** The server's time. */
    seconds,
    isOver: read(isAuctionOver, false),
    isDelayed: read(isDelayed, false),
    standing: read(bidStanding, 'none'),
    /** Unix seconds; jumps to a later end when the one shown is reached. */
    end: read(countdownEnd, 0),
    delay: read(describeDelay, ''),
  })
}

export type AuctionClock = ReturnType<typeof useAuctionClock>
