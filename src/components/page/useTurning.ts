import { computed } from 'vue'
import { usePage } from '@/platform/pages'
import { wantsStillness } from '@/platform/system'

/** For pictures that turn by themselves, every so many ms: 0 while nobody looks, and for whoever wants stillness. */
export function useTurning(interval: () => number) {
  const { onTop } = usePage()
  return computed(() => (onTop.value && !wantsStillness() ? interval() : 0))
}
