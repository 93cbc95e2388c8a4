import { watch } from 'vue'
import { usePage } from '@/platform/pages'
import { decisionTime, isDecided, type EndingAuction } from './rules'

/** Pauses between two questions, in ms. */
const shortest = 1000
const longest = 30_000
/** No timer runs longer. */
const furthest = 2 ** 31 - 1

/** Asks how an auction has ended until a record says so: from its end by the server's clock on, whatever the phone's says. */
export function useOutcome(auction: () => EndingAuction | undefined, ask: () => Promise<unknown>) {
  const { onTop } = usePage()

  /** Nothing when there is nothing to ask. */
  function findTime() {
    const known = onTop.value ? auction() : undefined
    return known && !isDecided(known) ? decisionTime(known) : undefined
  }

  watch(
    findTime,
    (time, _, onCleanup) => {
      if (time === undefined) return
      let timer: ReturnType<typeof setTimeout> | undefined
      let isPast = false
      let pause = 0
      const wait = () => void (timer = setTimeout(next, Math.min(Math.max(time - Date.now(), pause), furthest)))
      async function next() {
        if (Date.now() >= Number(time)) {
          await ask()
          pause = Math.min(Math.max(2 * pause, shortest), longest)
        }
        if (!isPast) wait()
      }
      wait()
      onCleanup(() => {
        isPast = true
        clearTimeout(timer)
      })
    },
    { immediate: true },
  )
}
