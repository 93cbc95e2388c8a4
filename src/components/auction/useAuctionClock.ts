import { computed, onScopeDispose, reactive, ref } from 'vue'
import { everySecond, nowInSeconds } from '@/components/countdown/countdown'
import { countdownEnd, describeDelay, isAuctionOver, isDelayed, type AuctionTimes } from './rules'

/** An auction against the server's clock. It changes on the same second as every countdown. */
export function useAuctionClock(auction: () => (AuctionTimes & { bidAddCnt?: number }) | undefined) {
  const seconds = ref(nowInSeconds())
  onScopeDispose(everySecond((now) => (seconds.value = now)))

  const read = <Value>(rule: (auction: AuctionTimes & { bidAddCnt?: number }, now: number) => Value, otherwise: Value) =>
    computed(() => {
      const known = auction()
      return known ? rule(known, seconds.value * 1000) : otherwise
    })

  return reactive({
    /** The server's time. */
    seconds,
    isOver: read(isAuctionOver, false),
    isDelayed: read(isDelayed, false),
    /** Unix seconds; jumps to a later end when the one shown is reached. */
    end: read(countdownEnd, 0),
    delay: read(describeDelay, ''),
  })
}

export type AuctionClock = ReturnType<typeof useAuctionClock>
