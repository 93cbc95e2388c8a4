import { onScopeDispose, ref, watch } from 'vue'
import { usePage } from '@/platform/pages'
import { onNetworkChange } from '@/platform/system'

const pause = 5000

/**
 * For what others change while the user looks on, and no message tells of: `look` is called every five seconds while
 * the page is seen and `when` holds. Once it returns false, as a failed refresh does, it rests until the page or the network is back.
 */
export function useLookingAgain(when: () => boolean, look: () => Promise<unknown>) {
  const { onTop } = usePage()
  const turn = ref(1)
  onScopeDispose(onNetworkChange((isOnline) => void (isOnline && (turn.value += 1))))
  watch(
    () => onTop.value && when() && turn.value,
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
