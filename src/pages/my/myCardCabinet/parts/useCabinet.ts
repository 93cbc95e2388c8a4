import { computed, ref, watch } from 'vue'
import { useChangedGroups } from '@/components/cabinet/useChangedGroups'
import { usePagedList } from '@/components/list/usePagedList'
import { useTabSearch } from '@/components/list/useTabSearch'
import { useRecord } from '@/components/page/useRecord'
import { createCardFilter, type CardChoices } from '@/components/search/choices'
import { ownCabinetFields } from '@/components/search/searchFields'
import { cabinetApi, type CabinetCardPage, type CabinetSearchBody } from '@/serve/cabinet'
import { isMe } from '@/utils/account'
import { cabinetTabs, tabFilterOf, type CabinetUse } from './cabinetTabs'

/** True when the filter limits traits or prices. A filter by sort or sport alone ends when the tab changes. */
const limitsCards = ({ rookie, signed, graded, lowest, highest }: CardChoices) => Boolean(rookie || signed || graded || lowest || highest)

const allGroups = -1

/** The cards of one person, by tabs. Shows either a group or the results of a search, whichever was chosen last. */
export function useCabinet(owner: number, use: CabinetUse) {
  const current = ref(0)
  const source = ref<'group' | 'search'>('group')
  const tabSearch = useTabSearch({ tab: current })
  const filter = createCardFilter()
  const record = useRecord({
    load: (loadOptions) => cabinetApi.getGroup({ targetUserId: owner }, loadOptions),
    read: (found) => found ?? [],
  })
  const groups = computed(() => record.data ?? [])
  const groupId = ref(allGroups)
  watch(groups, (found) => void (found.some(({ cabinetGroupID }) => cabinetGroupID === groupId.value) || (groupId.value = allGroups)))

  const chooseSource = () => void (source.value = tabSearch.searched || limitsCards(filter.applied) ? 'search' : 'group')
  watch(current, chooseSource)

  const sourceFields = computed((): Partial<CabinetSearchBody> =>
    source.value === 'search'
      ? ownCabinetFields(filter.applied, tabSearch.searched)
      : groupId.value > 0
        ? { cabinetGroupID: groupId.value }
        : {},
  )

  const tabs = cabinetTabs(use).map(({ id, name }, index) => ({
    name,
    list: usePagedList({
      query: () => [source.value, sourceFields.value, tabSearch.searchCount],
      when: () => current.value === index,
      ownRecords: isMe(owner),
      load(page, pageSize, loadOptions) {
        const params = { pageSize, userID: owner, ...tabFilterOf(id, use), ...sourceFields.value }
        return source.value === 'search'
          ? cabinetApi.getCardLibraryList({ page, hideLoading: true, ...params }, loadOptions)
          : cabinetApi.getGroupDetail({ pageNumber: page, ...params }, loadOptions)
      },
      // Search results can have short pages: only an empty page is the last one.
      rows: ({ cardCabinet }: CabinetCardPage) =>
        source.value === 'search' ? { rows: cardCabinet ?? [], more: Boolean(cardCabinet?.length) } : cardCabinet,
      keyOf: ({ cabinetId }) => cabinetId,
    }),
  }))

  useChangedGroups(() => Promise.all([record.renew(), tabs[current.value]?.list.renew()]))

  return {
    tabs,
    get current() {
      return current.value
    },
    set current(index) {
      current.value = index
    },
    /** The list of the current tab. */
    get list() {
      return (tabs[current.value] ?? tabs[0])?.list
    },
    filter,
    /** The list shows search results, not a group. */
    get isSearching() {
      return source.value === 'search'
    },
    get text() {
      return tabSearch.text
    },
    set text(typed) {
      tabSearch.text = typed
    },
    /** Searches by filter and keyword, even if both are empty. */
    search() {
      tabSearch.search()
      source.value = 'search'
    },
    /** Searches if there is a keyword or a filter for traits or prices. Otherwise shows the selected group. */
    searchOrList() {
      tabSearch.search()
      chooseSource()
    },
    resetFilter: () => void (source.value = 'group'),
    get groups() {
      return groups.value.length
        ? [
            [allGroups, '全部'] as const,
            ...groups.value.map(({ cabinetGroupID, userCabinetGroupName }) => [cabinetGroupID, userCabinetGroupName] as const),
          ]
        : []
    },
    /** Undefined while search results are shown. */
    get group() {
      return source.value === 'group' ? groupId.value : undefined
    },
    set group(id) {
      groupId.value = id ?? allGroups
      source.value = 'group'
    },
  }
}
