import { computed, reactive, ref, toRaw, watch } from 'vue'
import { usePagedList } from '@/components/list/usePagedList'
import { useTabSearch } from '@/components/list/useTabSearch'
import { createSelection } from '@/components/list/useSelection'
import { closeOnBack } from '@/components/overlay/closeOnBack'
import { describeStatus, fetchWarehouseCards } from '@/components/warehouse/fetchWarehouseCards'
import { isSelectable, cardNumber } from '@/components/warehouse/wareCards'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { holdTaps } from '@/platform/taps'
import { silentOptions, type LoadOptions } from '@/serve/request'
import { orderApi, WareStatus, type WareCard } from '@/serve/order'
import { useUserStore } from '@/store/user'

/** The actions for selected cards. */
export type WareAction = 'takeOut' | 'auction' | 'gift' | 'quote'

interface StatusFilter {
  name: string
  /** Filter for the list and the search. */
  fromType?: string
  /** Additional filter for the search. */
  status?: number
  /** Offered only if auctions from the warehouse are enabled. */
  needsAuctions?: true
}

const statusFilters: readonly StatusFilter[] = [
  { name: '全部' },
  { name: '在仓库', fromType: '0', status: 0 },
  { name: '待上拍', fromType: '2,6', status: 4, needsAuctions: true },
  { name: '在卡柜', fromType: '9', status: 9 },
  { name: '待发货', fromType: '5', status: 5 },
]

/** The user's cards in the transfer warehouse, and the selection for an action. */
export function useWareCards(isCurrent: () => boolean) {
  const user = useUserStore()
  /** The action for which the user is selecting cards. Undefined outside a selection. */
  const action = ref<WareAction>()
  /**
   * The controls above the cards: `tabs`, `search` (a search box for all cards) or `choosing` (a search box during a selection).
   * "Back" returns to the tabs.
   */
  const head = ref<'tabs' | 'search' | 'choosing'>('tabs')
  const statusIndex = ref(0)
  const search = useTabSearch()

  const { onTop } = usePage()
  const list = usePagedList({
    load(pageNumber, pageSize, loadOptions) {
      const { fromType, status } = statusFilters[statusIndex.value] ?? {}
      const page = { pageNumber, pageSize }
      const keyWord = search.searched
      if (action.value)
        return keyWord
          ? orderApi.searchMyWareCabinet({ ...page, status: WareStatus.stored, keyWord }, loadOptions)
          : orderApi.getWareCardListInfo({ ...page, status: WareStatus.stored }, loadOptions)
      const filter = { ...page, ...(fromType && { fromType }) }
      return keyWord
        ? orderApi.searchMyWareCabinet({ ...filter, ...(fromType && { status }), keyWord }, loadOptions)
        : orderApi.getWareCardListInfo(filter, loadOptions)
    },
    rows: ({ WareOrderList }) => WareOrderList,
    keyOf: ({ authenticNumber, updatedAt }: WareCard) => `${authenticNumber} ${updatedAt ?? ''}`,
    query: () => [action.value, statusIndex.value, search.searchCount],
    when: isCurrent,
    ownRecords: true,
  })

  // The list's keys change when a card is updated, but its number doesn't.
  const selection = createSelection({
    rows: () => list.rows.filter(isSelectable),
    keyOf: cardNumber,
    maxCount: computed(() => (action.value === 'quote' ? 1 : Infinity)),
    oneByOne: () => action.value === 'gift' && !user.giftCardsMultiMode,
    keepsRemoved: true,
    allClears: true,
  })

  /**
   * Deselects cards that have left the warehouse, because the backend refuses any request that contains them. Returns true if there
   * were any. Asks the backend about cards that aren't listed, because the list can be incomplete or searched.
   */
  async function deselectRemoved(loadOptions?: LoadOptions): Promise<boolean> {
    const listed = new Set(list.rows.filter(isSelectable).map(cardNumber))
    const unlisted = selection.rows.filter((card) => !listed.has(cardNumber(card)))
    const found = unlisted.length > 0 && (await fetchWarehouseCards(unlisted.map(cardNumber), loadOptions))
    // The check is repeated when the user returns to the page.
    if (!found || !onTop.value) return false
    const records = new Map(found.map((card) => [cardNumber(card), card]))
    const removed = unlisted
      .map((card) => records.get(cardNumber(card)) ?? { ...card, status: WareStatus.givenAway })
      .filter((card) => !isSelectable(card) && selection.has(card))
    const [first] = removed
    if (!first) return false
    removed.forEach(selection.toggle)
    holdTaps()
    toast(removed.length === 1 ? describeStatus(first) : `「${first.title}」等${removed.length}张卡片已不可用`, { duration: 3000 })
    return true
  }

  watch(
    () => [list.queryId, list.rows] as const,
    ([queryId], [previousQueryId]) => {
      // A card that is being listed for offers leaves the list too.
      if (queryId === previousQueryId && action.value !== 'quote') void deselectRemoved(silentOptions)
    },
  )

  function show(next: typeof head.value) {
    head.value = next
    search.text = ''
    if (search.searched) search.search()
  }

  function leave() {
    action.value = undefined
    selection.clear()
    show('tabs')
  }

  closeOnBack(
    computed({
      get: () => head.value !== 'tabs',
      set: () => (head.value === 'choosing' ? leave() : show('tabs')),
    }),
  )

  return reactive({
    list,
    selection,
    action,
    head,
    statusOptions: computed(() =>
      statusFilters.flatMap(({ name, needsAuctions }, index) =>
        needsAuctions && !user.isEnableReAuctioned ? [] : [[index, name] as const],
      ),
    ),
    statusIndex,
    search,
    toggleSearch: () => show(head.value === 'search' ? 'tabs' : 'search'),
    /** Starts a selection. With `searches: false` there is no search box, and "back" leaves the page. */
    enter(next: WareAction, { searches = true } = {}) {
      selection.clear()
      action.value = next
      if (searches) show('choosing')
    },
    leave,
    deselectRemoved: () => deselectRemoved(),
    takeChosen: () => selection.rows.map((card) => ({ ...toRaw(card) })),
  })
}

export type WareCards = ReturnType<typeof useWareCards>
