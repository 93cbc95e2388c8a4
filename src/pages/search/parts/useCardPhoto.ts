import { reactive, shallowRef, watch } from 'vue'
import type { Market } from '@/components/card/soldCard'
import { usePhotoSearch } from '@/components/photoSearch/usePhotoSearch'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { cabinetApi } from '@/serve/cabinet'
import { cardApi, type ImageSearchMatch, type SoldTradeRecord } from '@/serve/card'
import type { Reply } from '@/serve/operation'
import { useUserStore } from '@/store/user'

interface PhotoSearchOptions {
  market: Market
  /** True: matching colours count more than the matching image. */
  byColour: boolean
}

/** Either sales or catalogue cards, depending on the configuration. */
interface Found {
  trades?: readonly SoldTradeRecord[]
  cards?: readonly ImageSearchMatch[]
}

/** Finds sales of cards like the one in a photo. */
export function useCardPhoto({ found }: { found: () => void }) {
  const user = useUserStore()
  const { open } = usePage()
  /** The sales found, with the options of their search. */
  const results = shallowRef<PhotoSearchOptions & { trades: readonly SoldTradeRecord[]; address: string }>()
  let options: PhotoSearchOptions = { market: 1, byColour: true }

  async function match(url: string): Reply<Found> {
    if (!user.isOldCheckList) {
      const reply = await cardApi.getCheckListImageSearch({ img: url }, { hideLoading: true })
      return reply && { ...reply, data: { cards: reply.data?.list ?? [] } }
    }
    const reply = await cabinetApi.getCardTradeInfoByImg({
      url,
      weightColor: Number(options.byColour),
      locationType: options.market === 0 ? 'oversea' : 'domestic',
    })
    return reply && { ...reply, data: { trades: reply.data ?? [] } }
  }

  const search = usePhotoSearch<Found>({
    cropsOnPhone: true,
    match,
    async found({ trades = [], cards } = {}, address) {
      if (cards) {
        const page = await open('/pages/appHome/CardPriceTrend/searchCheckListFromImg')
        return page?.emit('getSearchData', { url: address, list: cards })
      }
      if (!trades.length) toast('未匹配到球星卡', { icon: 'error' })
      results.value = { ...options, trades, address }
      found()
    },
  })

  // A new photo discards the results of the previous one.
  watch(
    () => search.isScanning,
    (isScanning) => isScanning && (results.value = undefined),
  )

  return reactive({
    search,
    results,
    /** Searches for the same photo with other options. The old results stay until the response arrives. */
    async searchAgain(change: Partial<PhotoSearchOptions>) {
      const requested = (options = { ...options, ...change })
      await search.again()
      // After a failure, the options match the shown results again.
      if (options === requested && results.value) options = { market: results.value.market, byColour: results.value.byColour }
    },
    leave() {
      search.end()
      results.value = undefined
    },
  })
}

export type CardPhoto = ReturnType<typeof useCardPhoto>
