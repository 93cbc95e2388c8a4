import { watch, type Ref } from 'vue'
import { refreshAuctionBadge } from '@/services/badges'
import { useFollowing } from './useFollowing'

/** For pages that show how many of the user's auctions, offers and orders wait: the counts agree with the lists beside them. */
export function useAuctionCounts(tab?: Ref<number>) {
  const refresh = useFollowing(refreshAuctionBadge, { refreshOnNotice: true })
  void refresh()
  if (tab) watch(tab, () => void refresh())
}
