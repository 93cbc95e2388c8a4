import { computed, ref, shallowReactive, watch } from 'vue'
import { type ListedAuction, findAuction } from '@/components/auction/listedAuction'
import { usePagedList } from '@/components/list/usePagedList'
import type { PreferenceSort } from '@/components/preference/sorts'
import { usePreferences } from '@/components/preference/usePreferences'
import { useEvent } from '@/platform/events'
import { auctionApi } from '@/serve/auction'
import { useUserStore } from '@/store/user'
import { feedSearch, feedTabs, hasFixedTime, preferenceTab } from './feedSearch'

/** The five tabs of the home page, each with its own list, which loads when first shown. */
export function useFeed() {
  const user = useUserStore()
  const tab = ref(0)
  const preferences = usePreferences()
  const prices = shallowReactive<{ priceMin?: number; priceMax?: number }>({})
  const sort = ref<PreferenceSort>('最快结束')

  const reloadCount = ref(0)
  /** Reloads all lists, for example after a change of account: rows show whether the user leads. */
  const reloadLists = () => void reloadCount.value++
  useEvent('accountReset', reloadLists)
  // Requests contain the time: after a large clock correction the lists are wrong or empty.
  watch(
    () => user.serverOffset,
    (offset, before) => Math.abs(offset - before) > 60_000 && reloadLists(),
  )

  function createList(index: number) {
    const search = () => feedSearch(index, { ...prices, sort: sort.value, tags: preferences.tags.value, hiddenBrokers: user.blackAgentIds })
    return usePagedList({
      size: () => user.auctionPageSize || 20,
      query: () => [search(), reloadCount.value],
      when: () => tab.value === index,
      readUnlisted: findAuction,
      load(page, pageSize, loadOptions, since) {
        const find = index === preferenceTab ? auctionApi.searchAuctionItemV2 : auctionApi.searchAuctionItem
        return find({ page, pageSize, ...search(), ...(hasFixedTime(index) && { timestamp: Math.floor(since / 1000) }) }, loadOptions)
      },
      rows: ({ cardCabinet }): ListedAuction[] | null | undefined => cardCabinet,
      keyOf: (row) => row.auctionItemId,
    })
  }

  const first = createList(0)
  const lists = [first, ...feedTabs.slice(1).map((_, index) => createList(index + 1))]

  /** Reloads even when the prices have not changed. */
  function searchPrices(range: { priceMin?: number; priceMax?: number }) {
    const isSame = range.priceMin === prices.priceMin && range.priceMax === prices.priceMax
    if (isSame) void first.reload()
    else Object.assign(prices, { priceMin: undefined, priceMax: undefined, ...range })
  }

  return { tab, list: computed(() => lists[tab.value] ?? first), preferences, sort, searchPrices, reloadLists }
}
