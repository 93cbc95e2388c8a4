/*
 * Combines a listing, its offers and the clock into what the user may do now. The listing loads
 * first, and its arrival enables one of two paged lists: offers from eBay, or the bid history. The
 * listing and the active list poll, and a timer advances `now`, so open state and actions follow
 * changes made elsewhere as well as expiry.
 */
import { computed, onScopeDispose, ref } from 'vue'
import { entryEnding, isOpenListing, offersLeft, threadActions } from '@/components/offer/thread'
import { usePagedList } from '@/components/list/usePagedList'
import { useRecord } from '@/components/page/useRecord'
import { everySecond, nowInSeconds } from '@/components/countdown/countdown'
import { ebayBuyer, orderApi } from '@/serve/order'
import { userApi } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { currentUserId, isMe } from '@/utils/account'

/** A listing with the offers of one buyer, or with the offers from eBay. */
export function useThread(offerId: number, buyerId?: number) {
  const users = useUserStore()
  const isEbay = buyerId === ebayBuyer
  const record = useRecord({
    load: (loadOptions) => orderApi.getQuoteCardDetail(offerId, loadOptions),
    when: () => offerId > 0,
    pollWhile: () => true,
  })
  const credit = ref(0)
  // Updated by the timer below. Without it, the computed values would keep the time at which the
  // page opened.
  const now = ref(nowInSeconds())
  const isOpen = computed(() => record.data !== undefined && isOpenListing(record.data, now.value))

  const rows = usePagedList({
    size: 20,
    // Without a buyer id, the filter by buyer is left out.
    load: (page, pageSize, loadOptions) =>
      orderApi.getQuoteBidHist(
        { page, pageSize, direction: 'newer', auctionOfferID: offerId, ...(buyerId && { buyerUserId: buyerId }) },
        loadOptions,
      ),
    keyOf: ({ auctionOfferDetailId }) => auctionOfferDetailId,
    when: () => !isEbay && Boolean(record.data),
    ownRecords: true,
    pollWhile: () => true,
  })
  const ebayRows = usePagedList({
    size: 20,
    load: (pageNumber, pageSize, loadOptions) => orderApi.queryOwnerEbayOffer({ offerId, pageNumber, pageSize }, loadOptions),
    rows: ({ data }) => data,
    keyOf: ({ auctionOfferDetailID }) => auctionOfferDetailID,
    when: () => isEbay && Boolean(record.data),
    ownRecords: true,
    pollWhile: () => true,
  })
  const list = isEbay ? ebayRows : rows

  // True only if both the listing and the active list were renewed.
  const refresh = async () => (await Promise.all([record.renew(), list.renew()])).every(Boolean)

  async function loadCredit() {
    const reply = await userApi.getOtherUserInfo(currentUserId())
    // A refused request leaves the credit at 0, which `hasCredit` lets pass.
    if (reply?.resultCode === 200) credit.value = Number(reply.data?.credit ?? 0)
  }

  if (currentUserId()) void loadCredit()
  // Offers and listings can expire while the page is open.
  onScopeDispose(everySecond((seconds) => (now.value = seconds)))

  // One row is enough. Without rows, the list must have reached its end or be known to be empty,
  // so that actions aren't derived from a history still loading.
  const isLoaded = computed(() => Boolean(record.data) && (list.state === 'end' || list.state === 'empty' || list.rows.length > 0))
  const isOwner = computed(() => isMe(record.data?.itemOwnerId))
  const thread = computed(() => {
    // Undefined for eBay too, which leaves `actions` empty there.
    if (!record.data || !isLoaded.value || isEbay) return undefined
    return { listing: record.data, rows: rows.rows, me: currentUserId(), buyerId, offerExpired: users.offerExpired, now: now.value }
  })
  const actions = computed(() => (thread.value ? threadActions(thread.value) : []))

  return {
    isEbay,
    rows,
    ebayRows,
    record,
    refresh,
    get listing() {
      return record.data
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
    /** Why the user can't enter a price any more. Empty while they can. */
    get entryEnding() {
      // Also empty while the thread loads and for eBay, so check `isLoaded` before relying on it.
      return thread.value ? entryEnding(thread.value) : ''
    },
    /** Number of offers that the buyer may still make. Undefined for the owner, who has no limit. */
    get offersLeft() {
      return isOwner.value ? undefined : offersLeft(rows.rows, currentUserId())
    },
    get hasCredit() {
      // A credit of 0 passes, which includes the time before it has loaded. Any other value must
      // reach the limit: with a limit of 60, 59 fails and 60 passes.
      return !credit.value || credit.value >= users.buyerQuoterLimit
    },
  }
}

export type ThreadState = ReturnType<typeof useThread>
