import { computed, ref, watch } from 'vue'
import { everySecond, nowInSeconds } from './countdown'

/** Reactive: true once a moment, in Unix seconds, has passed by the server's clock. */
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
