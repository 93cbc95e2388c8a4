import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { createFilter } from '@/components/list/createFilter'
import { usePagedList } from '@/components/list/usePagedList'
import { useRecord } from '@/components/page/useRecord'
import { cabinetApi, type ChecklistListItem, type MarketOpportunityItem, type Sport } from '@/serve/cabinet'
import { loadSports } from '@/services/sports'
import { useUserStore } from '@/store/user'
import {
  cardQuery,
  excludableFields,
  facetQuery,
  filtersOf,
  indexQuery,
  noFilters,
  noOptions,
  opportunityQuery,
  readFacets,
  shownSports,
  type CardSort,
  type FacetName,
  type OpportunitySort,
  type TrendChoices,
} from './trendQuery'

/** A row of either list. */
interface TrendRow {
  id: number
  card?: ChecklistListItem
  opportunity?: MarketOpportunityItem
}

/** State of the price trend page: the filters with their options, the index, and both lists. */
export function useTrend() {
  const user = useUserStore()
  const choices = reactive<TrendChoices>({ ...noFilters(), sport: undefined, market: 'global', period: 'quarter' })
  /** The facet that was changed last; undefined after any other change. */
  const lastFacet = ref<FacetName>()
  /** True once the sports have loaded or failed to load: the first one is the default filter. */
  const isReady = ref(false)

  const sports = computed(() => shownSports(user.sportArray, user.isOnlyBandS))
  const selectSport = (sport: Sport) => sport.id !== choices.sport?.id && change({ ...noFilters(), sport })
  // The sports may load late, or after a failure.
  watch(sports, ([first]) => first && !choices.sport && selectSport(first), { immediate: true })
  async function findSports() {
    isReady.value = false
    await loadSports().finally(() => (isReady.value = true))
  }
  void findSports()

  function change(changes: Partial<TrendChoices>, facet?: FacetName) {
    lastFacet.value = facet
    Object.assign(choices, changes)
  }

  const options = shallowRef(noOptions())
  const facets = useRecord({
    load: (loadOptions) => cabinetApi.getCheckList(facetQuery(choices, lastFacet.value), loadOptions),
    query: () => filtersOf(choices),
    when: () => choices.sport !== undefined,
  })
  watch(
    () => facets.data,
    (data) => data && (options.value = readFacets(data, options.value)),
  )
  /** Reloads a facet's options before its sheet opens: the current filter would leave only the chosen value. */
  function refreshOptions(facet: FacetName) {
    const isNarrowed = choices[facet] !== '' && lastFacet.value !== facet && excludableFields[facet] !== undefined
    if (!isNarrowed && facets.state !== 'failed') return
    lastFacet.value = facet
    void facets.reload()
  }
  // Options of one sport don't apply to another.
  watch(
    () => choices.sport,
    () => (options.value = noOptions()),
  )

  const index = useRecord({
    load: (loadOptions) => cabinetApi.getCheckListIndex(indexQuery(choices), loadOptions),
    query: () => indexQuery(choices),
    when: () => isReady.value,
  })

  const tab = ref(0)
  const prices = createFilter(() => ({ lowest: '', highest: '' }))
  const cardSort = ref<CardSort>()
  const opportunitySort = ref<OpportunitySort>()

  const cards = usePagedList({
    load: (page, pageSize, loadOptions) =>
      cabinetApi.getChecklistList({ ...cardQuery(choices, cardSort.value, prices.applied), page, pageNumber: page, pageSize }, loadOptions),
    rows: ({ list }) => list?.map((card): TrendRow => ({ id: card.id, card })),
    keyOf: ({ id }) => id,
    query: () => cardQuery(choices, cardSort.value, prices.applied),
    when: () => isReady.value && tab.value === 0,
  })
  const opportunities = usePagedList({
    load: (page, pageSize, loadOptions) =>
      cabinetApi.geMarketOpportunity(
        { ...opportunityQuery(choices, opportunitySort.value), page, pageNumber: page, pageSize },
        loadOptions,
      ),
    rows: ({ list }) => list?.map((opportunity): TrendRow => ({ id: opportunity.id, opportunity })),
    keyOf: ({ id }) => id,
    query: () => opportunityQuery(choices, opportunitySort.value),
    when: () => isReady.value && tab.value === 1,
  })
  const lists = [cards, opportunities] as const
  // Synchronous: the old list is cleared before the new one loads.
  watch(tab, (_, before) => lists[before]?.clear(), { flush: 'sync' })
  const list = computed(() => lists[tab.value] ?? cards)

  return reactive({
    choices,
    sports,
    /** True when no sports could be loaded. */
    lacksSports: computed(() => isReady.value && user.sportArray.length === 0),
    findSports,
    selectSport,
    /** `facet`: the changed filter, when its values come from the backend. */
    change,
    refreshOptions,
    options,
    facets,
    index,
    tab,
    prices,
    cardSort,
    opportunitySort,
    list,
    async refresh() {
      if (!choices.sport) await findSports()
      await Promise.all([index.renew(), list.value.refresh(), facets.state === 'failed' && facets.reload()])
    },
  })
}

export type Trend = ReturnType<typeof useTrend>
