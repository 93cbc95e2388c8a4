import { onScopeDispose, watch } from 'vue'
import { useEvent } from '@/platform/events'
import { onTap, onUserReturn, idleAfterMs, idleMs } from '@/platform/userInput'
import { usePage } from '@/platform/pages'
import { isOnline, onNetworkChange } from '@/platform/system'
import { attempt, silentOptions, type LoadOptions } from '@/serve/request'

/**
 * Why data is not refreshed in the background:
 * - `typed`: the data fills a form, and a refresh would overwrite the user's input
 * - `random`: each response brings a different selection or order
 * - `costly`: the request is slow, or limited in number
 */
export type NoRefreshReason = 'typed' | 'random' | 'costly'

/** Result of a refresh: false when it failed, "changed" when it brought new data. */
export type RefreshResult = boolean | 'changed'

interface AutoRefreshOptions {
  /** Whether the content is visible, for content in a tab. */
  when?: () => boolean
  /**
   * Polls while this returns true and the page is visible. Only for content where another person waits for this user, or the user's
   * money is at stake.
   */
  pollWhile?: () => boolean
  /** Refreshes after each platform message in a chat, even while `pollWhile` returns false. */
  refreshOnNotice?: boolean
  /** A fixed polling interval in ms. Without one, polling starts at `minIntervalMs` and slows down while nothing changes. */
  intervalMs?: () => number | undefined
  /** Polls at the same pace without input. Only for pages that the user may watch without touching the screen. */
  pollWhileAway?: boolean
}

/** Shortest polling interval, and pause before the first retry. */
const minIntervalMs = 5000

/** Longest polling interval in ms while nothing changes. */
const maxIntervalMs = (isWatched: boolean) => (isWatched || idleMs() < 60_000 ? 15_000 : 30_000)

/**
 * Refreshes content that others can change. Calls `refresh` when its page, its tab, the app or the network comes back, and polls
 * while `pollWhile` returns true. Polling slows down while nothing changes, and speeds up after a tap or a platform message in a
 * chat. Failed refreshes are always retried. Returns a function that refreshes at once.
 */
export function useAutoRefresh(
  refresh: (loadOptions: LoadOptions) => Promise<RefreshResult>,
  {
    when = () => true,
    pollWhile = () => false,
    refreshOnNotice = false,
    intervalMs = () => undefined,
    pollWhileAway = false,
  }: AutoRefreshOptions = {},
): () => Promise<boolean> {
  const { onTop } = usePage()
  let timer: ReturnType<typeof setTimeout> | undefined
  let running: Promise<boolean> | undefined
  let isDisposed = false
  /** A refresh is needed, or the last one failed. */
  let isDue = false
  let failures = 0
  /** Successive responses without a change. */
  let unchangedCount = 0
  // The content is loaded as the page opens: the first poll comes an interval later.
  let refreshedAt = performance.now()

  const isSeen = () => onTop.value && when()

  function refreshNow(): Promise<boolean> {
    isDue = true
    return (running ??= run())
  }

  async function run() {
    clearTimeout(timer)
    let result: RefreshResult = false
    while (isDue) {
      isDue = false
      result = (await attempt(() => refresh(silentOptions))) ?? false
    }
    running = undefined
    isDue = !result
    failures = result ? 0 : failures + 1
    unchangedCount = result === true ? unchangedCount + 1 : 0
    refreshedAt = performance.now()
    schedule()
    return Boolean(result)
  }

  function schedule() {
    clearTimeout(timer)
    if (isDisposed || running || !isSeen() || !(isDue || pollWhile())) return
    const doublings = isDue ? failures - 1 : unchangedCount - 2
    const growing = Math.min(minIntervalMs * 2 ** Math.max(doublings, 0), maxIntervalMs(pollWhileAway))
    const fixed = intervalMs() ?? growing
    const interval = isDue ? Math.min(growing, fixed) : fixed
    const pause = pollWhileAway ? interval : Math.max(interval, idleMs() - idleAfterMs + minIntervalMs)
    timer = setTimeout(() => isOnline() && void refreshNow(), refreshedAt + pause - performance.now())
  }

  function resetInterval() {
    failures = unchangedCount = 0
    schedule()
  }
  function onReturn() {
    resetInterval()
    if (isSeen()) void refreshNow()
  }
  const refreshIfDue = () => void (isSeen() && (isDue || pollWhile()) && refreshNow())

  watch(
    [isSeen, pollWhile, intervalMs],
    ([isBack], [wasSeen]) => {
      if (isBack && wasSeen === false) onReturn()
      else schedule()
    },
    { immediate: true },
  )
  useEvent('news', (message) => {
    if (!message) return
    resetInterval()
    if (refreshOnNotice && isSeen()) void refreshNow()
    else refreshIfDue()
  })
  const stops = [onTap(resetInterval), onUserReturn(refreshIfDue), onNetworkChange((isBack) => isBack && onReturn())]
  onScopeDispose(() => {
    isDisposed = true
    clearTimeout(timer)
    for (const stop of stops) stop()
  })
  return refreshNow
}
