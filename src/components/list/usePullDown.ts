import { onBeforeUnmount, ref, type ShallowRef } from 'vue'

type PullStatus = 'default' | 'release-to-refresh' | 'loading' | 'complete'

/** Distance in px after which a pull starts a refresh, and where the content stays during the refresh. */
const refreshDistance = 60

/** Pull-to-refresh by touch. `touch-action` leaves only pulls at the top to this code, so scrolling is never delayed. */
export function usePullDown(content: Readonly<ShallowRef<HTMLElement | null>>, refresh: () => Promise<unknown>) {
  const status = ref<PullStatus>('default')
  /** False before the first touch: the header and its picture are not needed until then. */
  const isUsed = ref(false)
  let from: { x: number; y: number } | undefined
  let pulled = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function move(distance: number, smooth: boolean) {
    pulled = distance
    if (!content.value) return
    content.value.style.transition = smooth ? 'transform 0.25s ease-out' : ''
    content.value.style.transform = distance > 0 ? `translateY(${distance}px)` : ''
  }

  function start(event: TouchEvent) {
    isUsed.value = true
    const touch = event.touches[0]
    const area = event.currentTarget
    const atTop = area instanceof HTMLElement && area.scrollTop <= 0
    from = touch && event.touches.length === 1 && atTop && status.value !== 'loading' ? { x: touch.clientX, y: touch.clientY } : undefined
  }

  function pull(event: TouchEvent) {
    const touch = event.touches[0]
    if (!from || !touch) return
    const down = touch.clientY - from.y
    if (pulled === 0) {
      if (Math.abs(down) < 8 && Math.abs(touch.clientX - from.x) < 8) return
      // The first movement decides whether this is a pull, or a scroll or swipe of the content.
      if (down < Math.abs(touch.clientX - from.x)) {
        from = undefined
        return
      }
    }
    // The resistance grows with the distance.
    move(Math.max(1, 160 * (1 - Math.exp(-down / 260))), false)
    status.value = pulled >= refreshDistance ? 'release-to-refresh' : 'default'
  }

  function end() {
    from = undefined
    if (pulled === 0 || status.value === 'loading') return
    if (status.value === 'release-to-refresh') void run()
    else move(0, true)
  }

  /** Shows the header while it refreshes, as after a pull. */
  async function run() {
    if (status.value === 'loading') return
    clearTimeout(timer)
    isUsed.value = true
    status.value = 'loading'
    move(refreshDistance, true)
    try {
      await refresh()
    } finally {
      status.value = 'complete'
      move(0, true)
      timer = setTimeout(() => (status.value = 'default'), 250)
    }
  }

  onBeforeUnmount(() => clearTimeout(timer))

  /** For the scroll area: `v-on="touches"`. */
  const touches = { touchstartPassive: start, touchmovePassive: pull, touchendPassive: end, touchcancelPassive: end }

  return { status, isUsed, touches, run }
}
