import { usePage } from '@/platform/pages'
import { useCardStore } from '@/store/card'

/** Calls `renew` when the page is shown again after groups or their cards have changed. */
export function useChangedGroups(renew: () => unknown) {
  const card = useCardStore()
  card.updateIsRefresh(false)
  usePage().onShow(() => {
    if (!card.isRefresh) return
    card.updateIsRefresh(false)
    void renew()
  })
}
