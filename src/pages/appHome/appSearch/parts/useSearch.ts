import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { countChoices, createCardFilter } from '@/components/search/choices'
import { choicesOf, readStoredSearch, type ReadSearch } from '@/components/search/savedSearch'
import type { usePage } from '@/platform/pages'
import type { Sport } from '@/serve/cabinet'
import { orderApi, type Warehouse } from '@/serve/order'
import { loadSports } from '@/services/sports'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'
import { isShownTo } from '@/utils/lists'
import { readNumber, readText } from '@/utils/query'
import { auctionSearch, exchangeSearch, offerSearch, shopSearch } from './searches'
import { firstSorts, visibleIndexOf, tabIndexOf, visibleTabs, type CardKind, type Sorts } from './searchTabs'
import { countShopChoices, createShopFilter } from './shopFilter'

/** One search box for six lists, each with its own filter and sort. Typed text is used on submit, or when the tab changes. */
export function useSearch(page: ReturnType<typeof usePage<'/pages/appHome/appSearch/index'>>) {
  const user = useUserStore()
  const { query } = page
  const cardType = readText(query.cardType)
  const tabs = visibleTabs({ offers: isShownTo(user.isShowQuotation, currentUserId()), ofSport: cardType !== '' })
  const tab = ref(visibleIndexOf(tabs, readNumber(query.tabActiveIndex)))
  const kind = computed(() => tabs[tab.value]?.kind ?? 'running')

  const text = ref('')
  const searched = ref('')
  /** Number of searches so far: each one reloads the lists, even with the same words. */
  const searchCount = ref(0)
  /** True while results are shown instead of the search history. */
  const isShown = ref(false)
  /** True when the user typed the words, false for saved or recent searches. */
  const isTyped = ref(false)

  const filters = { running: createCardFilter(), sold: createCardFilter(), exchange: createCardFilter(), offers: createCardFilter() }
  const shopFilter = createShopFilter()
  const sorts = reactive(firstSorts())
  const warehouses = shallowRef<Warehouse[]>([])

  async function loadWarehouses() {
    const reply = await orderApi.getAllWarehouseList(user.blackAgentIds ? { blackAgentIds: user.blackAgentIds } : {}, { hideLoading: true })
    if (reply?.data?.length) warehouses.value = reply.data
  }
  void loadWarehouses()

  const criteriaOf = <Of extends CardKind>(of: Of) => ({ text: searched.value, choices: filters[of].applied, sort: sorts[of] as Sorts[Of] })
  const auctionLimits = () => ({ warehouses: warehouses.value.map(({ warehouseId }) => warehouseId), hiddenBrokers: user.blackAgentIds })

  /** The request of each tab. */
  const searches = reactive({
    running: computed(() => auctionSearch('running', criteriaOf('running'), auctionLimits())),
    sold: computed(() => auctionSearch('sold', criteriaOf('sold'), auctionLimits())),
    exchange: computed(() => exchangeSearch(criteriaOf('exchange'))),
    offers: computed(() => offerSearch(criteriaOf('offers'))),
    shops: computed(() => shopSearch({ text: searched.value, choices: shopFilter.applied })),
  })

  function search() {
    searched.value = text.value
    searchCount.value++
    isShown.value = true
  }

  // Searches name their sports. Before the names have loaded, a search would find cards of all sports.
  const sportsState = ref<'ready' | 'first' | 'failed'>('ready')
  const pendingFilters: ((sports: readonly Sport[]) => void)[] = []

  async function applyPendingFilters() {
    if (sportsState.value === 'first') return
    sportsState.value = 'first'
    const sports = await loadSports()
    sportsState.value = sports.length > 0 || pendingFilters.length === 0 ? 'ready' : 'failed'
    if (sports.length > 0) for (const choose of pendingFilters.splice(0)) choose(sports)
  }

  /** Drops the pending filter of a saved search: it doesn't apply to other words. */
  function dropSavedFilter() {
    pendingFilters.splice(cardType ? 1 : 0)
    if (pendingFilters.length === 0) sportsState.value = 'ready'
  }

  // `tickSport` and `runSaved` start from the applied filter, not from unconfirmed choices in the filter sheet.

  function tickSport(sports: readonly Sport[]) {
    const chosen = sports.filter(({ name }) => name.includes(cardType))
    for (const filter of Object.values(filters)) {
      Object.assign(filter.draft, filter.applied, { sports: chosen })
      filter.apply()
    }
  }

  /** Applies a saved search to running auctions; the filters of other tabs stay. */
  function runSaved(saved: ReadSearch) {
    text.value = saved.keyword ?? ''
    isTyped.value = false
    dropSavedFilter()
    search()
    pendingFilters.push((sports) => {
      Object.assign(filters.running.draft, filters.running.applied, choicesOf(saved, sports))
      filters.running.apply()
    })
    void applyPendingFilters()
  }

  /** Writes the search into the page's query, so that it survives a restart of the app. */
  const keep = (saved?: ReadSearch) =>
    page.keep({ keyword: saved ? undefined : text.value || undefined, searchParamInfo: saved && JSON.stringify(saved) })

  const savedSearch = readStoredSearch(query.searchParamInfo)
  text.value = readText(query.keyword)
  if (cardType) pendingFilters.push(tickSport)
  if (savedSearch) runSaved(savedSearch)
  else if (text.value || cardType) search()
  if (cardType) void applyPendingFilters()

  watch(tab, () => {
    page.keep({ tabActiveIndex: tabIndexOf(kind.value) })
    if (isShown.value && text.value === searched.value) return
    search()
    keep()
  })

  return reactive({
    tabs,
    tab,
    kind,
    /** Limits the search to this sport; empty for all. */
    cardType,
    text,
    searched,
    searchCount,
    isShown,
    isTyped,
    filters,
    shopFilter,
    searches,
    warehouses: computed(() => warehouses.value.map(({ warehouseId, warehouseName }) => [warehouseId, warehouseName] as const)),
    /** State of the current tab. Saved searches concern only running auctions. */
    sportsState: computed(() => (cardType || kind.value === 'running' ? sportsState.value : 'ready')),
    applyPendingFilters,
    /** The sort of the current tab. */
    sort: computed({
      get: () => (kind.value in sorts ? sorts[kind.value as CardKind] : undefined),
      set: (sort) => void Object.assign(sorts[kind.value as CardKind], sort),
    }),
    /** Number of active filters in the current tab; undefined for a tab without a filter. */
    count: computed(() => {
      if (kind.value === 'people') return undefined
      return kind.value === 'shops' ? countShopChoices(shopFilter.applied) : countChoices(filters[kind.value].applied)
    }),
    /** Searches for the text in the box. */
    search() {
      search()
      keep()
    },
    submit() {
      if (!text.value.trim()) return
      isTyped.value = true
      dropSavedFilter()
      search()
      keep()
    },
    /** Repeats a recent search. */
    searchFor(words: string) {
      text.value = words
      isTyped.value = false
      dropSavedFilter()
      search()
      keep()
    },
    runSaved(saved: ReadSearch) {
      runSaved(saved)
      keep(saved)
    },
    clear() {
      isShown.value = false
      isTyped.value = false
      searched.value = ''
      keep()
    },
  })
}
