import { computed, reactive, ref, shallowReactive, watch } from 'vue'
import { useTabSearch } from '@/components/list/useTabSearch'
import { countChoices, createCardFilter } from '@/components/search/choices'
import { ebayAuctionFields } from '@/components/search/searchFields'
import type { AuctionSearchBody } from '@/serve/auction'
import type { OfferSearchBody } from '@/serve/order'
import { useUserStore } from '@/store/user'
import { countAuctionChoices, quotationFields } from './zoneSearch'

export const zoneTabs = [{ name: 'ebay竞价' }, { name: 'ebay接报价' }]
export const auctionTab = 0
export const quotationTab = 1

interface PricedRow {
  usdRate?: number | string | null
}

/** The search of both tabs: they share the words, and each has its own filter. */
export function useZone() {
  const user = useUserStore()
  const tab = ref(auctionTab)
  const search = useTabSearch({ tab })
  const filters = [createCardFilter(), createCardFilter()] as const
  const filter = computed(() => filters[tab.value === auctionTab ? auctionTab : quotationTab])

  /** Number of searches of each tab. The other tab keeps its list unless the words have changed. */
  const searchCounts = reactive([0, 0])
  // Synchronous, so that a list sees words and filter change together.
  watch(
    () => search.searchCount,
    () => (searchCounts[tab.value] = search.searchCount),
    { flush: 'sync' },
  )

  /** Yuan per dollar; 0 until a row has provided the rate. */
  const rate = ref(0)
  const tabsWithRate = new Set<number>()

  const fields = shallowReactive<{ auctions: Partial<AuctionSearchBody>; quotations: Partial<OfferSearchBody> }>({
    auctions: {},
    quotations: {},
  })

  return reactive({
    tab,
    search,
    filter,
    searchCounts,
    fields,
    /** Number of active filters in the current tab. */
    count: computed(() => (tab.value === auctionTab ? countAuctionChoices : countChoices)(filter.value.draft)),
    isSearching: computed(() => search.searched !== '' || filter.value.isActive),
    /** Converts dollars to yuan only once, on apply: a new exchange rate must not reload the list. */
    applyFilter() {
      if (tab.value === auctionTab) fields.auctions = ebayAuctionFields(filter.value.applied, rate.value || user.exchangeRate)
      else fields.quotations = quotationFields(filter.value.applied)
      search.search()
    },
    /** Takes the exchange rate from the first row of each tab, once. Returns the rows unchanged. */
    learnRate<Row extends PricedRow>(from: number, rows: Row[] | null | undefined) {
      const found = Number(rows?.[0]?.usdRate)
      if (found > 0 && !tabsWithRate.has(from)) {
        tabsWithRate.add(from)
        rate.value = found
      }
      return rows
    },
  })
}

export type Zone = ReturnType<typeof useZone>
