import { onScopeDispose, watch } from 'vue'
import { useEvent } from '@/platform/events'
import { onWake, patience, restingFor } from '@/platform/fingers'
import { usePage } from '@/platform/pages'
import { isOnline, onNetworkChange } from '@/platform/system'
import { attempt, silently, type Ask } from '@/utils/request'

/**
 * Why something stays as it was loaded, also while its page was away:
 * - `typed`: a form is filled from it, and what the user has typed would go
 * - `dealt`: each answer brings others, or another order: what the user was looking at would be gone
 * - `costly`: it takes long, or may be asked for only so often
 */
export type Stays = 'typed' | 'dealt' | 'costly'

interface Followed {
  /** It is shown, for what lies behind a tab. */
  when?: () => boolean
  /** Others can change it now, so that it is looked at every few seconds, and with each news of the platform. */
  live?: () => boolean
}

/** Ms between two looks. */
const pace = 5000

/**
 * Keeps up with what changes without the user: `look` is called whenever its page, its tab, the app or the network is
 * back, and again and again while it is `live` and can be seen. It returns false when no answer came; then it is called again, after longer pauses. Returns what looks at once.
 */
export function useFollowing(
  look: (ask: Ask) => Promise<boolean>,
  { when = () => true, live = () => false }: Followed = {},
): () => Promise<boolean> {
  const { onTop } = usePage()
  let timer: ReturnType<typeof setTimeout> | undefined
  let running: Promise<boolean> | undefined
  let isOver = false
  /** Something may have changed since the last look began, or it failed. */
  let isDue = false
  let failures = 0

  const isSeen = () => onTop.value && when()

  function now(): Promise<boolean> {
    isDue = true
    return (running ??= work())
  }

  async function work() {
    clearTimeout(timer)
    let arrived = false
    while (isDue) {
      isDue = false
      arrived = (await attempt(() => look(silently))) ?? false
    }
    running = undefined
    isDue = !arrived
    failures = arrived ? 0 : failures + 1
    plan()
    return arrived
  }

  function plan() {
    clearTimeout(timer)
    if (isOver || running || !isSeen() || !(isDue || live())) return
    const pause = Math.max(pace * 2 ** Math.min(Math.max(failures - 1, 0), 4), restingFor() - patience + pace)
    timer = setTimeout(() => isOnline() && void now(), pause)
  }

  function comeBack() {
    failures = 0
    if (isSeen()) void now()
  }
  const goOn = () => void (isSeen() && (isDue || live()) && now())

  watch(
    [isSeen, live],
    ([isBack], [wasSeen]) => {
      if (isBack && wasSeen === false) comeBack()
      else plan()
    },
    { immediate: true },
  )
  useEvent('news', (message) => message && goOn())
  const stops = [onWake(goOn), onNetworkChange((isBack) => isBack && comeBack())]
  onScopeDispose(() => {
    isOver = true
    clearTimeout(timer)
    for (const stop of stops) stop()
  })
  return now
}
