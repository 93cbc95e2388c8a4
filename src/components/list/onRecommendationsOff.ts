import { usePage } from '@/platform/pages'
import { getStorage } from '@/platform/storage'

/** Whether the user allows recommendations. True when nothing is stored. */
export const areRecommendationsOn = () => getStorage('recommendStatus') !== false

/** Calls `run` when the user returns to the page after switching recommendations off. */
export function onRecommendationsOff(run: () => unknown) {
  let isOn = areRecommendationsOn()
  usePage().onShow(() => {
    const wasOn = isOn
    isOn = areRecommendationsOn()
    if (wasOn && !isOn) run()
  })
}
