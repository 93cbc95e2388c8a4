import { watch, type Ref } from 'vue'
import { refreshAuctionBadge } from '@/services/badges'
import { useAutoRefresh } from './useAutoRefresh'

/** Keeps the counts of open auctions, offers and orders up to date while their page or tab is visible. */
export function useAuctionCounts(tab?: Ref<number>) {
  const refresh = useAutoRefresh(refreshAuctionBadge, { refreshOnNotice: true })
  void refresh()
  if (tab) watch(tab, () => void refresh())
}
