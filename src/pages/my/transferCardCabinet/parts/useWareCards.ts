import { computed, reactive, ref, toRaw, watch } from 'vue'
import { usePagedList } from '@/components/list/usePagedList'
import { useTabSearch } from '@/components/list/useTabSearch'
import { createSelection } from '@/components/list/useSelection'
import { closeOnBack } from '@/components/overlay/closeOnBack'
import { findRemovedCards, isSelectable, cardNumber } from '@/components/warehouse/wareCards'
import { orderApi, WareStatus, type WareCard } from '@/serve/order'
import { useUserStore } from '@/store/user'

/** What cards can be chosen for. */
export type WareDeed = 'takeOut' | 'auction' | 'gift' | 'quote'

interface Place {
  name: string
  /** By which the list is asked for them, … */
  fromType?: string
  /** … and the search besides. */
  status?: number
  /** Only where cards go to auction from here. */
  ofAuctions?: true
}

const places: readonly Place[] = [
  { name: '全部' },
  { name: '在仓库', fromType: '0', status: 0 },
  { name: '待上拍', fromType: '2,6', status: 4, ofAuctions: true },
  { name: '在卡柜', fromType: '9', status: 9 },
  { name: '待发货', fromType: '5', status: 5 },
]

/** The cards that the platform keeps, and those of them that are chosen for something. */
export function useWareCards(isCurrent: () => boolean) {
  const user = useUserStore()
  /** What cards are being chosen for; without it they are only looked at. */
  const deed = ref<WareDeed>()
  /** What stands over the cards. "Back" leads from the others to the tabs. */
  const head = ref<'tabs' | 'search' | 'choosing'>('tabs')
  const place = ref(0)
  const search = useTabSearch()

  const list = usePagedList({
    load(pageNumber, pageSize, loadOptions) {
      const { fromType, status } = places[place.value] ?? {}
      const page = { pageNumber, pageSize }
      const keyWord = search.searched
      if (deed.value)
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
    query: () => [deed.value, place.value, search.searchCount],
    when: isCurrent,
    ownBusiness: true,
  })

  // By its number: a card that changed while it was chosen is still one card.
  const selection = createSelection({
    rows: () => list.rows.filter(isSelectable),
    keyOf: cardNumber,
    most: computed(() => (deed.value === 'quote' ? 1 : Infinity)),
    oneByOne: () => deed.value === 'gift' && !user.giftCardsMultiMode,
    keepsRemoved: true,
    allClears: true,
  })

  // A search hides chosen cards. Those that went elsewhere meanwhile would be refused again and again, unseen.
  watch(
    () => [list.queryId, list.rows] as const,
    ([question, now], [earlier, before]) => {
      if (question !== earlier) return
      for (const card of findRemovedCards(before, now, list.state === 'end' || list.state === 'empty'))
        if (selection.has(card)) selection.toggle(card)
    },
  )

  function show(next: typeof head.value) {
    head.value = next
    search.text = ''
    if (search.searched) search.search()
  }

  function leave() {
    deed.value = undefined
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
    deed,
    head,
    places: computed(() =>
      places.flatMap(({ name, ofAuctions }, index) => (ofAuctions && !user.isEnableReAuctioned ? [] : [[index, name] as const])),
    ),
    place,
    search,
    toggleSearch: () => show(head.value === 'search' ? 'tabs' : 'search'),
    /** Without a search box when the user came for just this: then "back" leaves the page. */
    enter(next: WareDeed, { searches = true } = {}) {
      selection.clear()
      deed.value = next
      if (searches) show('choosing')
    },
    leave,
    takeChosen: () => selection.rows.map((card) => ({ ...toRaw(card) })),
  })
}

export type WareCards = ReturnType<typeof useWareCards>
