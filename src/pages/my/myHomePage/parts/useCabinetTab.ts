/*
 * Holds the state of the cabinet tab for one user: the selected chip picks the kind of list, and
 * chip, keyword and sort together shape the request. Three paged lists exist side by side, but
 * their `when` conditions hold for just the one that matches the selected kind, and only while the
 * tab is shown. Loaded pages pass through toRowPage, which tags the rows so that one row type
 * covers all lists. Groups load separately and become chips after the fixed ones.
 */
import { computed, reactive, ref, watch } from 'vue'
import { findAuction, type ListedAuction } from '@/components/auction/listedAuction'
import { useChangedGroups } from '@/components/cabinet/useChangedGroups'
import { usePagedList, type RefreshableRows, type RowPage } from '@/components/list/usePagedList'
import { findOffer } from '@/components/offer/findOffer'
import { useTabSearch } from '@/components/list/useTabSearch'
import { useRecord } from '@/components/page/useRecord'
import { cabinetApi, type AgentAuctionSearchBody, type CabinetCard } from '@/serve/cabinet'
import { OfferPhase, orderApi, type OfferListing, type OfferSearchBody } from '@/serve/order'
import { freeCards } from '@/serve/records/cabinet'
import { useUserStore } from '@/store/user'
import { isMe } from '@/utils/account'
import { getSearchAuctionTypes } from '@/utils/auctionTypes'
import { initialSorts, listChips, type Chip, type Sort } from './chips'

/** A row of any of the lists. `listed` tells which component renders it. */
export type CabinetRow = ({ listed: 'auction' } & ListedAuction) | ({ listed: 'offer' } & OfferListing) | ({ listed: 'card' } & CabinetCard)

/** Adds `listed` to the rows. There are more pages while `total` exceeds `requestedRows`, the number of rows requested so far. */
function toRowPage<Listed extends CabinetRow['listed'], Row>(
  listed: Listed,
  rows: Row[] | null | undefined,
  total = 0,
  requestedRows = 0,
): RowPage<{ listed: Listed } & Row> {
  // An empty page ends the list whatever `total` says. With a total of 45, 40 requested rows leave
  // more to load and 60 don't. A missing total counts as 0 and also ends the list.
  return { rows: (rows ?? []).map((row) => ({ ...row, listed })), more: Boolean(rows?.length) && requestedRows < total }
}

/** The cabinet tab on a user's page: chips, and a list for the selected chip. */
export function useCabinetTab(owner: number, isBroker: boolean, isShown: () => boolean) {
  const groups = useRecord({
    load: (loadOptions) => cabinetApi.getGroup({ targetUserId: owner }, loadOptions),
    read: (found) => found ?? [],
  })
  const chips = computed(() => listChips(isBroker, groups.data ?? []))
  // The initial empty id matches no chip, so the first one is shown until the visitor chooses. The
  // cast holds because both sets of fixed chips have entries.
  const chosenId = ref('')
  // The selected group may have been deleted meanwhile.
  const chip = computed(() => chips.value.find(({ id }) => id === chosenId.value) ?? (chips.value[0] as Chip))
  const search = useTabSearch({ tab: chosenId })
  // Running auctions and cards start without a sort. Spreading their undefined entry into a
  // request adds no fields.
  const sorts = reactive(initialSorts())
  /** True until the visitor selects a chip or searches. */
  const isUntouched = computed(() => search.searchCount === 0 && chosenId.value === '')

  const isSearchable = computed(() => chip.value.groupId === undefined)
  // Names what the requests depend on. `isUntouched` belongs here because it changes `fromPage`
  // even when the chip stays the same.
  const query = () => [chip.value.id, search.searchCount, sorts[chip.value.kind], isUntouched.value]
  // A group ignores the keyword, even if one was searched before.
  const keyword = () => (isSearchable.value ? search.searched : '')
  // Omitted for an untouched broker page and for another user's page after a choice or search.
  // Sent in the two opposite cases: a broker page after a choice, and another user's page before
  // one.
  const fromPage = () => (isBroker === isUntouched.value ? {} : { fromPage: 'homePage' as const })

  const isOwn = isMe(owner)

  const auctions = usePagedList({
    query,
    when: () => isShown() && (chip.value.kind === 'running' || chip.value.kind === 'ended'),
    ownRecords: isOwn,
    readUnlisted: (row: { listed: 'auction' } & ListedAuction, loadOptions) => findAuction(row, loadOptions),
    // `since` is in milliseconds and the request takes whole seconds: 1700000000999 becomes
    // 1700000000. The status is '2' for ended auctions and '1' for running ones, as both kinds use
    // this list.
    load: (page, pageSize, loadOptions, since) =>
      cabinetApi.searchAgentAuctionItem(
        {
          page,
          pageSize,
          agentId: owner,
          orderStatus: chip.value.kind === 'ended' ? '2' : '1',
          timestamp: Math.floor(since / 1000),
          searchAuctionType: getSearchAuctionTypes(),
          ...(keyword() && { keyword: keyword() }),
          ...(useUserStore().blackAgentIds && { blackAgentIds: useUserStore().blackAgentIds }),
          ...(sorts[chip.value.kind] as Pick<AgentAuctionSearchBody, 'sortType' | 'ascSort'>),
          ...fromPage(),
        },
        loadOptions,
      ),
    rows: ({ cardCabinet, total }, requestedRows) =>
      toRowPage('auction', cardCabinet as ListedAuction[] | null | undefined, total, requestedRows),
    keyOf: ({ auctionItemId }) => auctionItemId,
  })

  const offers = usePagedList({
    query,
    when: () => isShown() && chip.value.kind === 'offers',
    ownRecords: isOwn,
    readUnlisted: (row: { listed: 'offer' } & OfferListing, loadOptions) => findOffer(row, loadOptions),
    load: (page, pageSize, loadOptions) =>
      orderApi.searchQuoteBidorderItem(
        {
          page,
          pageSize,
          itemOwnerId: owner,
          orderStatus: OfferPhase.open,
          ...(keyword() && { keyword: [keyword()] }),
          ...(sorts.offers as Pick<OfferSearchBody, 'sortType' | 'ascSort'>),
          ...fromPage(),
        },
        loadOptions,
      ),
    rows: ({ item, total }, requestedRows) => toRowPage('offer', item, total, requestedRows),
    keyOf: ({ offerId }) => offerId,
  })

  const cards = usePagedList({
    query,
    when: () => isShown() && chip.value.kind === 'cards',
    ownRecords: isOwn,
    load(page, pageSize, loadOptions) {
      const { switchSt, groupId } = chip.value
      const params = { pageNumber: page, pageSize, userID: owner, ...freeCards, switchSt, ...fromPage() }
      // Must come before the checks for keyword and sort: a group is read by its id alone, so a
      // sort chosen for the other card chips has no effect on it.
      if (groupId !== undefined) return cabinetApi.getGroupDetail({ ...params, cabinetGroupID: groupId }, loadOptions)
      // Without a keyword or a sort, the same request as for a group lists the cards, just without
      // a group id. Either one switches to the library search below, which takes `page` as well as
      // `pageNumber`.
      if (!keyword() && !sorts.cards) return cabinetApi.getGroupDetail(params, loadOptions)
      return cabinetApi.getCardLibraryList(
        { ...params, page, hideLoading: true, ...(keyword() && { keyword: keyword() }), ...sorts.cards },
        loadOptions,
      )
    },
    rows: ({ cardCabinet, total }, requestedRows) => toRowPage('card', cardCabinet, total, requestedRows),
    keyOf: ({ cabinetId }) => cabinetId,
  })

  // Running and ended auctions share one list. The chip id in `query` tells them apart.
  const lists = { running: auctions, ended: auctions, offers, cards }
  useChangedGroups(() => Promise.all([groups.renew(), lists[chip.value.kind].renew()]))
  /** True once any card was loaded. */
  const hasCards = ref(false)
  watch(
    () => cards.rows.length > 0,
    (isAny) => (hasCards.value ||= isAny),
  )

  // `reactive` unwraps the computed values, so users of the tab read `chip` or `list` without
  // `.value` and can assign `sort` directly.
  return reactive({
    chips,
    chip,
    isSearchable,
    search,
    hasCards,
    list: computed((): RefreshableRows<CabinetRow> => lists[chip.value.kind]),
    sort: computed({ get: () => sorts[chip.value.kind], set: (sort?: Sort) => void (sorts[chip.value.kind] = sort) }),
    /** Selects a chip. The selected chip reloads its list. */
    choose(id: string) {
      // Groups have no search, so the typed text is cleared before the chip changes.
      if (chips.value.find((other) => other.id === id)?.groupId !== undefined) search.text = ''
      // Assigning the same id would change nothing, so a repeated choice runs a search instead.
      // The first chip, shown by default, still takes the other branch at its first selection,
      // because `chosenId` is empty until then.
      if (id === chosenId.value) search.search()
      else chosenId.value = id
    },
    refresh: () => Promise.all([groups.refresh(), lists[chip.value.kind].refresh()]),
    updateAuction: auctions.update,
    updateOffer: offers.update,
    /** Call this after the owner has changed a listing. */
    renewOffers: () => void offers.renew(),
  })
}

export type CabinetTab = ReturnType<typeof useCabinetTab>
