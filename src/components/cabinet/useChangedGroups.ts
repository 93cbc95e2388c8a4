import { usePage } from '@/platform/pages'
import { useCardStore } from '@/store/card'

/** Renews the groups on a page, and their cards, when it shows again after one of them was changed. */
export function useChangedGroups(renew: () => unknown) {
  const card = useCardStore()
  card.updateIsRefresh(false)
  usePage().onShow(() => {
    if (!card.isRefresh) return
    card.updateIsRefresh(false)
    void renew()
  })
}
