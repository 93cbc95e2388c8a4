import { computed, ref, watch } from 'vue'
import { useChangedGroups } from '@/components/cabinet/useChangedGroups'
import { usePagedList } from '@/components/list/usePagedList'
import { useTabSearch } from '@/components/list/useTabSearch'
import { useRecord } from '@/components/page/useRecord'
import { createCardFilter, type CardChoices } from '@/components/search/choices'
import { ownCabinetFields } from '@/components/search/searchFields'
import { cabinetApi, type CabinetCardPage, type CabinetSearchBody } from '@/serve/cabinet'
import { isMe } from '@/utils/account'
import { cabinetTabs, kindsOf, type CabinetUse } from './cabinetTabs'

/** Sorts and kinds of cards are left out: changing the tab alone does not bring them back. */
const narrows = ({ rookie, signed, graded, lowest, highest }: CardChoices) => Boolean(rookie || signed || graded || lowest || highest)

const everyGroup = -1

/** The cards of one person, by tabs. They come from a group, or from a search with words and filters; whatever was asked for last counts. */
export function useCabinet(owner: number, use: CabinetUse) {
  const current = ref(0)
  const source = ref<'group' | 'search'>('group')
  const words = useTabSearch({ tab: current })
  const filter = createCardFilter()
  const record = useRecord({
    load: (loadOptions) => cabinetApi.getGroup({ targetUserId: owner }, loadOptions),
    read: (found) => found ?? [],
  })
  const groups = computed(() => record.data ?? [])
  const groupId = ref(everyGroup)
  watch(groups, (found) => void (found.some(({ cabinetGroupID }) => cabinetGroupID === groupId.value) || (groupId.value = everyGroup)))

  const choose = () => void (source.value = words.searched || narrows(filter.applied) ? 'search' : 'group')
  watch(current, choose)

  const question = computed((): Partial<CabinetSearchBody> =>
    source.value === 'search'
      ? ownCabinetFields(filter.applied, words.searched)
      : groupId.value > 0
        ? { cabinetGroupID: groupId.value }
        : {},
  )

  const tabs = cabinetTabs(use).map(({ id, name }, index) => ({
    name,
    list: usePagedList({
      query: () => [source.value, question.value, words.searchCount],
      when: () => current.value === index,
      ownBusiness: isMe(owner),
      load(page, pageSize, loadOptions) {
        const asked = { pageSize, userID: owner, ...kindsOf(id, use), ...question.value }
        return source.value === 'search'
          ? cabinetApi.getCardLibraryList({ page, hideLoading: true, ...asked }, loadOptions)
          : cabinetApi.getGroupDetail({ pageNumber: page, ...asked }, loadOptions)
      },
      // Only a page without cards ends a search.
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
    /** Of the current tab. */
    get list() {
      return (tabs[current.value] ?? tabs[0])?.list
    },
    filter,
    /** The cards answer a search, not a group. */
    get searches() {
      return source.value === 'search'
    },
    get text() {
      return words.text
    },
    set text(typed) {
      words.text = typed
    },
    /** By the filter and by words, even if both say nothing. */
    search() {
      words.search()
      source.value = 'search'
    },
    searchOrList() {
      words.search()
      choose()
    },
    resetFilter: () => void (source.value = 'group'),
    get groups() {
      return groups.value.length
        ? [
            [everyGroup, '全部'] as const,
            ...groups.value.map(({ cabinetGroupID, userCabinetGroupName }) => [cabinetGroupID, userCabinetGroupName] as const),
          ]
        : []
    },
    /** None while a search is shown. */
    get group() {
      return source.value === 'group' ? groupId.value : undefined
    },
    set group(id) {
      groupId.value = id ?? everyGroup
      source.value = 'group'
    },
  }
}
