import type { LoadOptions } from '@/serve/operation'
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { useRecord } from '@/components/page/useRecord'
import { confirm } from '@/platform/dialogs'
import { whenPainted } from '@/platform/lazyCode'
import { usePage } from '@/platform/pages'
import { auctionApi, type AuctionDetail } from '@/serve/auction'
import { cabinetApi } from '@/serve/cabinet'
import { SaleStatus } from '@/serve/records/order'
import { loadConfiguration } from '@/services/remoteConfiguration'
import { getServerOffset } from '@/services/serverDate'
import { loadSports } from '@/services/sports'
import { useUserStore } from '@/store/user'
import { isOtherAuctionType } from '@/utils/auctionTypes'
import { describeChange, applyPrice, isIncompletePrice } from './priceChange'
import { isAuctionOver, isDecided } from './rules'
import { useAuctionClock } from './useAuctionClock'
import { useAuctionFollowing } from './useAuctionFollowing'
import { usePriceChannel } from './usePriceChannel'

interface Options {
  /** An auction of an outside house. Its countdown first runs to the end that was loaded, even when a later end is pushed. */
  isOutside?: boolean
}

/**
 * The auction of an auction page: polled, with live prices over a socket. Reports every change to the page's opener, and
 * returns there when the auction was removed.
 */
export function useLiveAuction(auctionItemId: number, { isOutside = false }: Options = {}) {
  const page = usePage()
  const detail = shallowRef<AuctionDetail>()
  const loadedEnd = ref<number>()
  const isLoading = ref(true)
  const refusal = ref('')

  const channel = usePriceChannel(auctionItemId, (price) => {
    if (!detail.value) return
    if (isIncompletePrice(price, detail.value)) void follow()
    detail.value = applyPrice(detail.value, price, { withPlannedEnd: isOutside })
  })

  const clock = useAuctionClock(() => detail.value && { ...detail.value, loadedEnd: loadedEnd.value })

  const cabinetId = ref(0)
  const card = useRecord({
    load: (loadOptions) => cabinetApi.getCardLibraryDetail({ cabinetId: cabinetId.value }, loadOptions),
    when: () => cabinetId.value > 0,
  })

  let lastRequestId = 0
  let shownRequestId = 0

  /** Returns true when the auction was loaded. */
  async function loadDetail(loadOptions?: LoadOptions): Promise<boolean> {
    const requestId = (lastRequestId += 1)
    const before = channel.countChanges()
    const reply = await auctionApi.getAuctionDetail({ auctionId: auctionItemId }, loadOptions)
    const data = reply?.resultCode === 200 ? reply.data : undefined
    refusal.value = reply?.resultCode === 200 ? '没有读到这场竞价，请重试' : (reply?.message ?? '')
    if (!data || requestId < shownRequestId) return data !== undefined
    shownRequestId = requestId
    // A link contains only the id, so it can open the wrong page for an outside auction. Bids from here would go to the platform.
    if (!isOutside && isOtherAuctionType(data)) {
      await page.replace('/pages/appHome/ebay/ebayAuction', { auctionItemId })
      return true
    }
    const isNewer = channel.countChanges() === before
    detail.value = isNewer ? data : applyPrice(data, channel.price, { withPlannedEnd: isOutside })
    if (isOutside) loadedEnd.value = data.auctionEnd
    void whenPainted().then(() => (cabinetId.value = data.cabinetId))
    return !isNewer || channel.comparePrice(data)
  }

  async function refresh(loadOptions?: LoadOptions) {
    const [isLoaded] = await Promise.all([loadDetail(loadOptions), !(loadOptions && channel.isPushed) && channel.fetchPrice(loadOptions)])
    return isLoaded
  }

  async function load() {
    isLoading.value = true
    await refresh()
    isLoading.value = false
  }

  void load()
  const follow = useAuctionFollowing(
    () => detail.value,
    refresh,
    () => channel.isPushed,
  )
  watch(
    () => detail.value && !isAuctionOver(detail.value),
    (isRunning) => isRunning && channel.connect(),
  )
  watch(detail, (known) => known && page.opener.emit('newAuctionItem', describeChange(known, channel.price)), { flush: 'sync' })

  // The app loads the configuration at start, but a page opened by a link may be faster.
  if (Object.keys(useUserStore().appKVConfig).length === 0) void loadConfiguration()
  // Measured on an idle page: sending the request would delay the first frame, and rendering would delay the response.
  void whenPainted().then(() => getServerOffset())
  void loadSports()

  const isRemoved = computed(() => detail.value?.orderStatus === SaleStatus.removed)

  // Waits until this page is on top: `back` would close the page above it.
  watch(
    () => isRemoved.value && page.onTop.value,
    async () => {
      await confirm({ title: '温馨提示', content: '很抱歉,您查看的商品已经下架', showCancel: false })
      void page.back()
    },
    { once: true },
  )

  return reactive({
    auctionItemId,
    detail,
    card,
    channel,
    clock,
    currentPrice: computed(() => channel.price.currentPrice || detail.value?.price || 0),
    /** Reason to close open dialogs: "竞价已结束" once the result is final, else "". */
    closeReason: computed(() => (detail.value && isDecided(detail.value) ? '竞价已结束' : '')),
    bidCount: computed(() => channel.price.bidIndex ?? detail.value?.currBidIndex ?? 0),
    isRemoved,
    isLoading,
    /** Error message when the backend returned no auction. */
    refusal,
    load,
    loadDetail,
    refresh: () => Promise.all([refresh(), card.data === undefined && card.refresh()]),
  })
}

export type LiveAuction = ReturnType<typeof useLiveAuction>
