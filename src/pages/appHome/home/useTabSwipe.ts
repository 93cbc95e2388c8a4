import type { Ref } from 'vue'

/** So far a finger has to move to the side, in px. */
const farEnough = 60

/** A swipe over the rows leads to the next tab. Returns the listeners for what lies around them. */
export function useTabSwipe(tab: Ref<number>, count: number) {
  let from: Touch | undefined

  return {
    touchstart({ touches, target }: TouchEvent) {
      // Banners are swiped for themselves.
      const isOwn = target instanceof Element && target.closest('.banners, input') !== null
      from = touches.length === 1 && !isOwn ? touches[0] : undefined
    },
    touchend({ changedTouches: [to] }: TouchEvent) {
      if (!from || !to) return
      const across = to.clientX - from.clientX
      const along = to.clientY - from.clientY
      from = undefined
      if (Math.abs(across) < farEnough || Math.abs(across) < 2 * Math.abs(along)) return
      tab.value = Math.min(count - 1, Math.max(0, tab.value - Math.sign(across)))
    },
    touchcancel: () => void (from = undefined),
  }
}
