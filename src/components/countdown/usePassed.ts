import { computed, ref, watch } from 'vue'
import { everySecond, nowInSeconds } from './countdown'

/** Whether a moment has passed, by the server's clock. It turns by itself. */
export function usePassed(moment: () => number | undefined) {
  const now = ref(nowInSeconds())
  watch(
    moment,
    (end = Infinity, _, onCleanup) => {
      now.value = nowInSeconds()
      if (end !== Infinity && end > now.value) onCleanup(everySecond((seconds) => void (seconds >= end && (now.value = seconds))))
    },
    { immediate: true },
  )
  return computed(() => (moment() ?? Infinity) <= now.value)
}
