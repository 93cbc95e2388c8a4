/*
 * Searches for trades by photo and holds the matches, their address and the chosen sort for the
 * page.
 */
import { reactive, ref, shallowRef } from 'vue'
import type { ListSort } from '@/components/list/listSort'
import type { TradeSortKey } from '@/components/photoSearch/photoTrades'
import { usePhotoSearch } from '@/components/photoSearch/usePhotoSearch'
import { toast } from '@/platform/dialogs'
import { cabinetApi } from '@/serve/cabinet'
import type { SoldTradeRecord } from '@/serve/card'

/** Finds domestic sales of cards like the one in a photo. */
export function usePhotoTrades({ found }: { found: () => void }) {
  const results = shallowRef<{ trades: readonly SoldTradeRecord[]; address: string }>()
  const sort = ref<ListSort<TradeSortKey>>()

  const search = usePhotoSearch({
    match: (url) => cabinetApi.getCardTradeInfoByImg({ url }),
    failure: '识别失败',
    found(trades = [], address) {
      // Without a match, earlier results stay and the caller's `found` is not called.
      if (trades.length === 0) return toast('未匹配到球星卡', { icon: 'error' })
      // Set before the callback runs, so that it can already read the new results.
      results.value = { trades, address }
      found()
    },
  })

  return reactive({
    search,
    results,
    sort,
    // Ends the search and drops the results; the chosen sort stays.
    leave() {
      search.end()
      results.value = undefined
    },
  })
}
