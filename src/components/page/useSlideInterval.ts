import { computed } from 'vue'
import { usePage } from '@/platform/pages'
import { prefersReducedMotion } from '@/platform/system'

/**
 * The interval in ms for pictures that change automatically. 0 (no change) while the page is hidden, or when the phone is set to
 * reduced motion.
 */
export function useSlideInterval(interval: () => number) {
  const { onTop } = usePage()
  return computed(() => (onTop.value && !prefersReducedMotion() ? interval() : 0))
}
