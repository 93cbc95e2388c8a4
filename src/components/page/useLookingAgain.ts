import { watch } from 'vue'
import { usePage } from '@/platform/pages'

const pause = 5000

/**
 * For what others change while the user looks on, and no message tells of: `look` is called every five seconds while
 * the page is seen and `when` holds. Once it returns false, as a failed refresh does, it rests until the page is seen anew.
 */
export function useLookingAgain(when: () => boolean, look: () => Promise<unknown>) {
  const { onTop } = usePage()
  watch(
    () => onTop.value && when(),
    (isSeen, _, onCleanup) => {
      if (!isSeen) return
      let timer = setTimeout(next, pause)
      let isOver = false
      async function next() {
        if ((await look()) !== false && !isOver) timer = setTimeout(next, pause)
      }
      onCleanup(() => {
        isOver = true
        clearTimeout(timer)
      })
    },
    { immediate: true },
  )
}
