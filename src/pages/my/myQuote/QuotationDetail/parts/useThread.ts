import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { isOpenListing, offersLeft, threadActions } from '@/components/offer/thread'
import { usePagedList } from '@/components/list/usePagedList'
import { everySecond, nowInSeconds } from '@/components/countdown/countdown'
import { usePage } from '@/platform/pages'
import { ebayBuyer, orderApi, type OfferListing } from '@/serve/order'
import { userApi } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { currentUserId, isMe } from '@/utils/account'

/** A listing with the bargaining of one buyer, or with what is offered on eBay. */
export function useThread(offerId: number, buyerId?: number) {
  const users = useUserStore()
  const isEbay = buyerId === ebayBuyer
  const listing = shallowRef<OfferListing>()
  const state = shallowRef<'loading' | 'failed' | 'ready'>('loading')
  const refusal = ref<string>()
  const credit = ref(0)
  const now = ref(nowInSeconds())

  const rows = usePagedList({
    size: 20,
    load: (page, pageSize) => orderApi.getQuoteBidHist({ page, pageSize, direction: 'newer', auctionOfferID: offerId, ...(buyerId && { buyerUserId: buyerId }) }),
    keyOf: ({ auctionOfferDetailId }) => auctionOfferDetailId,
    when: () => !isEbay && Boolean(listing.value),
  })
  const ebayRows = usePagedList({
    size: 20,
    load: (pageNumber, pageSize) => orderApi.queryOwnerEbayOffer({ offerId, pageNumber, pageSize }),
    rows: ({ data }) => data,
    keyOf: ({ auctionOfferDetailID }) => auctionOfferDetailID,
    when: () => isEbay && Boolean(listing.value),
  })
  const list = isEbay ? ebayRows : rows

  async function loadListing() {
    if (!listing.value) state.value = 'loading'
    const reply = await orderApi.getQuoteCardDetail(offerId)
    if (reply?.resultCode === 200 && reply.data) listing.value = reply.data
    refusal.value = reply?.message
    state.value = listing.value ? 'ready' : 'failed'
  }

  /** The rows after a request that runs, which may not know the latest answer yet. */
  const refresh = async () => (await Promise.all([loadListing(), list.renew()]))[1]

  async function loadCredit() {
    const reply = await userApi.getOtherUserInfo(currentUserId())
    if (reply?.resultCode === 200) credit.value = Number(reply.data?.credit ?? 0)
  }

  void loadListing()
  if (currentUserId()) void loadCredit()
  // Offers and listings lapse while somebody looks at them.
  onScopeDispose(everySecond((seconds) => (now.value = seconds)))
  usePage().onShow(() => void (listing.value && refresh()))

  const isLoaded = computed(() => Boolean(listing.value) && (list.state === 'end' || list.state === 'empty' || list.rows.length > 0))
  const isOpen = computed(() => listing.value !== undefined && isOpenListing(listing.value, now.value))
  const isOwner = computed(() => isMe(listing.value?.itemOwnerId))
  const actions = computed(() => {
    if (!listing.value || !isLoaded.value || isEbay) return []
    return threadActions({ listing: listing.value, rows: rows.rows, me: currentUserId(), buyerId, offerExpired: users.offerExpired, now: now.value })
  })

  return {
    isEbay,
    rows,
    ebayRows,
    loadListing,
    refresh,
    get listing() {
      return listing.value
    },
    get state() {
      return state.value
    },
    /** Why there is no listing to show, when the backend has answered. */
    get refusal() {
      return refusal.value
    },
    get isLoaded() {
      return isLoaded.value
    },
    get isOwner() {
      return isOwner.value
    },
    get isOpen() {
      return isOpen.value
    },
    get actions() {
      return actions.value
    },
    /** Missing for the owner, who may always answer. */
    get left() {
      return isOwner.value ? undefined : offersLeft(rows.rows, currentUserId())
    },
    get hasCredit() {
      return !credit.value || credit.value >= users.buyerQuoterLimit
    },
  }
}

export type ThreadState = ReturnType<typeof useThread>
