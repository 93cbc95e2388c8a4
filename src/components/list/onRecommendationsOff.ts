import { usePage } from '@/platform/pages'
import { getStorage } from '@/platform/storage'

/** Whether cards may be recommended to this user; absent means yes. */
export const isRecommended = () => getStorage('recommendStatus') !== false

/** Runs when the user comes back to the page and has switched recommendations off meanwhile. */
export function onRecommendationsOff(run: () => unknown) {
  let isOn = isRecommended()
  usePage().onShow(() => {
    const wasOn = isOn
    isOn = isRecommended()
    if (wasOn && !isOn) run()
  })
}
