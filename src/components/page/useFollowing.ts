import { onScopeDispose, watch } from 'vue'
import { useEvent } from '@/platform/events'
import { onTap, onWake, idleAfterMs, idleMs } from '@/platform/fingers'
import { usePage } from '@/platform/pages'
import { isOnline, onNetworkChange } from '@/platform/system'
import { attempt, silentOptions, type LoadOptions } from '@/serve/request'

/**
 * Why something stays as it was loaded, also while its page was away:
 * - `typed`: a form is filled from it, and what the user has typed would go
 * - `dealt`: each answer brings others, or another order: what the user was looking at would be gone
 * - `costly`: it takes long, or may be asked for only so often
 */
export type NoRefreshReason = 'typed' | 'dealt' | 'costly'

/** What became of a refresh: false when no answer came, "changed" when it brought something new. */
export type Refreshed = boolean | 'changed'

interface Followed {
  /** It is shown, for what lies behind a tab. */
  when?: () => boolean
  /** Somebody waits for this user, or the user's money is at stake: it is polled while it is seen. */
  pollWhile?: () => boolean
  /** A notice of the platform in a chat may be about it, also when it is not polled. */
  refreshOnNotice?: boolean
  /** Ms between two requests at first. */
  intervalMs?: () => number
}

/** Ms between two requests that changed nothing, at most: while the user is there, and later. */
const longestPause = () => (idleMs() < 60_000 ? 15_000 : 30_000)

/**
 * Keeps up with what changes without the user: `refresh` is called whenever its page, its tab, the app or the network is
 * back, and again and again while `pollWhile` holds and can be seen: less often while nothing changes, and sooner after a tap
 * or a notice in a chat. Without an answer it is called again in any case. Returns what refreshes at once.
 */
export function useFollowing(
  refresh: (loadOptions: LoadOptions) => Promise<Refreshed>,
  { when = () => true, pollWhile = () => false, refreshOnNotice = false, intervalMs = () => 5000 }: Followed = {},
): () => Promise<boolean> {
  const { onTop } = usePage()
  let timer: ReturnType<typeof setTimeout> | undefined
  let running: Promise<boolean> | undefined
  let isOver = false
  /** Something may have changed since the last request, or it failed. */
  let isDue = false
  let failures = 0
  /** Answers in a row that changed nothing. */
  let same = 0
  let refreshedAt = 0

  const isSeen = () => onTop.value && when()

  function now(): Promise<boolean> {
    isDue = true
    return (running ??= work())
  }

  async function work() {
    clearTimeout(timer)
    let result: Refreshed = false
    while (isDue) {
      isDue = false
      result = (await attempt(() => refresh(silentOptions))) ?? false
    }
    running = undefined
    isDue = !result
    failures = result ? 0 : failures + 1
    same = result === true ? same + 1 : 0
    refreshedAt = performance.now()
    plan()
    return Boolean(result)
  }

  function plan() {
    clearTimeout(timer)
    if (isOver || running || !isSeen() || !(isDue || pollWhile())) return
    const doublings = isDue ? failures - 1 : same - 2
    const pause = Math.max(
      intervalMs(),
      Math.min(intervalMs() * 2 ** Math.max(doublings, 0), longestPause()),
      idleMs() - idleAfterMs + intervalMs(),
    )
    timer = setTimeout(() => isOnline() && void now(), refreshedAt + pause - performance.now())
  }

  function startAnew() {
    failures = same = 0
    plan()
  }
  function comeBack() {
    startAnew()
    if (isSeen()) void now()
  }
  const refreshIfDue = () => void (isSeen() && (isDue || pollWhile()) && now())

  watch(
    [isSeen, pollWhile, intervalMs],
    ([isBack], [wasSeen]) => {
      if (isBack && wasSeen === false) comeBack()
      else plan()
    },
    { immediate: true },
  )
  useEvent('news', (message) => {
    if (!message) return
    startAnew()
    if (refreshOnNotice && isSeen()) void now()
    else refreshIfDue()
  })
  const stops = [onTap(startAnew), onWake(refreshIfDue), onNetworkChange((isBack) => isBack && comeBack())]
  onScopeDispose(() => {
    isOver = true
    clearTimeout(timer)
    for (const stop of stops) stop()
  })
  return now
}
