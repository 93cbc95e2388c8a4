import { computed } from 'vue'
import { usePage } from '@/platform/pages'
import { wantsStillness } from '@/platform/system'

/**
 * The interval in ms for pictures that change automatically. 0 (no change) while the page is hidden, or when the phone is set to
 * reduced motion.
 */
export function useTurning(interval: () => number) {
  const { onTop } = usePage()
  return computed(() => (onTop.value && !wantsStillness() ? interval() : 0))
}
