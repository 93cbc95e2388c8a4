import { nextTick, type Ref } from 'vue'

/** So far a finger has to move to the side, in px. */
const farEnough = 60

/** A swipe over the rows leads to the next tab. Returns the listeners for what lies around them. `others`: a selector for what is swiped for itself. */
export function useTabSwipe(tab: Ref<number>, count: number, others: string) {
  let from: { x: number; y: number } | undefined

  return {
    touchstart({ touches: [touch, second], target }: TouchEvent) {
      const isOwn = target instanceof Element && target.closest(others) !== null
      // A copy: on iPhones the touch itself moves on with the finger.
      from = touch && !second && !isOwn ? { x: touch.clientX, y: touch.clientY } : undefined
    },
    async touchend({ changedTouches: [to], currentTarget }: TouchEvent) {
      if (!from || !to) return
      const across = to.clientX - from.x
      const along = to.clientY - from.y
      from = undefined
      if (Math.abs(across) < farEnough || Math.abs(across) < 2 * Math.abs(along)) return
      const next = tab.value - Math.sign(across)
      if (next < 0 || next >= count) return
      tab.value = next
      await nextTick()
      // The new rows come from where the finger pulled them.
      const rows = currentTarget instanceof Element ? currentTarget.querySelector('.rows')?.parentElement : undefined
      rows?.animate([{ transform: `translateX(${-60 * Math.sign(across)}px)`, opacity: 0 }, {}], {
        duration: 220,
        easing: 'cubic-bezier(0.2, 0.8, 0.3, 1)',
      })
    },
    touchcancel: () => void (from = undefined),
  }
}
