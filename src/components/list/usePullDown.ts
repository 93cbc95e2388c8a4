import { onBeforeUnmount, ref, type ShallowRef } from 'vue'

type PullStatus = 'default' | 'release-to-refresh' | 'loading' | 'complete'

/** So far the content is pulled, in px, to start a refresh, and there it rests while it runs. */
const resting = 60

/**
 * Pull-to-refresh by touch. The browser leaves a pull at the top to us by the `touch-action` of the scroll area,
 * so nothing here holds up its scrolling.
 */
export function usePullDown(content: Readonly<ShallowRef<HTMLElement | null>>, refresh: () => Promise<unknown>) {
  const status = ref<PullStatus>('default')
  /** Nobody sees the header before the first touch: its picture can wait. */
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
      // The first steps say what it is: a pull, or a scroll or a swipe of something inside.
      if (down < Math.abs(touch.clientX - from.x)) {
        from = undefined
        return
      }
    }
    // The further, the harder.
    move(Math.max(1, 160 * (1 - Math.exp(-down / 260))), false)
    status.value = pulled >= resting ? 'release-to-refresh' : 'default'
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
    move(resting, true)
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
