import { computed, onScopeDispose, reactive, ref } from 'vue'
import { everySecond, nowInSeconds } from '@/components/countdown/countdown'
import { bidStanding, countdownEnd, describeDelay, isAuctionOver, isDecided, isDelayed, type AuctionTimes, type BidAuction } from './rules'

type TimedAuction = AuctionTimes & BidAuction & { bidAddCnt?: number }

/** Countdown and user's position in an auction, by the server's clock. Updates in the same second as all countdowns. */
export function useAuctionClock(auction: () => TimedAuction | undefined) {
  const seconds = ref(nowInSeconds())
  onScopeDispose(everySecond((now) => (seconds.value = now)))

  const read = <Value>(rule: (auction: TimedAuction, now: number) => Value, otherwise: Value) =>
    computed(() => {
      const known = auction()
      // An auction with a final result stays over, even when the phone's clock is slow.
      return known ? rule(known, isDecided(known) ? Infinity : seconds.value * 1000) : otherwise
    })

  return reactive({
    /** The server's time, in Unix seconds. */
    seconds,
    isOver: read(isAuctionOver, false),
    isDelayed: read(isDelayed, false),
    standing: read(bidStanding, 'none'),
    /** The end to count down to, in Unix seconds. Changes to the extended end when the planned one is reached. */
    end: read(countdownEnd, 0),
    delay: read(describeDelay, ''),
  })
}

export type AuctionClock = ReturnType<typeof useAuctionClock>
