import { nextTick, type Ref } from 'vue'

/** Minimum horizontal distance of a swipe, in px. */
const minDistance = 60

/**
 * Opens the next or previous tab after a horizontal swipe over the rows. Returns the touch listeners for their container. `excluded`:
 * selector for elements that handle swipes themselves.
 */
export function useTabSwipe(tab: Ref<number>, count: number, excluded: string) {
  let from: { x: number; y: number } | undefined

  return {
    touchstart({ touches: [touch, second], target }: TouchEvent) {
      const isOwn = target instanceof Element && target.closest(excluded) !== null
      // Copied, because the touch object changes with the finger on iPhones.
      from = touch && !second && !isOwn ? { x: touch.clientX, y: touch.clientY } : undefined
    },
    async touchend({ changedTouches: [to], currentTarget }: TouchEvent) {
      if (!from || !to) return
      const across = to.clientX - from.x
      const along = to.clientY - from.y
      from = undefined
      if (Math.abs(across) < minDistance || Math.abs(across) < 2 * Math.abs(along)) return
      const next = tab.value - Math.sign(across)
      if (next < 0 || next >= count) return
      tab.value = next
      await nextTick()
      // Slide the new rows in from the direction of the swipe.
      const rows = currentTarget instanceof Element ? currentTarget.querySelector('.rows')?.parentElement : undefined
      rows?.animate([{ transform: `translateX(${-60 * Math.sign(across)}px)`, opacity: 0 }, {}], {
        duration: 220,
        easing: 'cubic-bezier(0.2, 0.8, 0.3, 1)',
      })
    },
    touchcancel: () => void (from = undefined),
  }
}
