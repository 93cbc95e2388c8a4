import { usePagedList, type RowKey } from '@/components/list/usePagedList'
import type { TabSearch } from '@/components/list/useTabSearch'
import type { CardChoices } from '@/components/search/choices'
import { cabinetFields } from '@/components/search/searchFields'
import { favoriteCabinetApi } from '@/serve/favoriteCabinet'
import type { Reply } from '@/serve/operation'
import { currentUserId } from '@/utils/account'

interface Found {
  cardCabinet?: object[] | null
}

export interface FavouriteTab {
  /** It is the one that is seen. */
  current: boolean
  search: TabSearch
  choices: CardChoices
  /** By words or by the filter. */
  searching: boolean
}

interface FavouriteOptions<Row> {
  current: () => boolean
  search: TabSearch
  load: (page: number, pageSize: number) => Reply<Found>
  /** Also names what is found: auctions, cards or listings. */
  keyOf: (row: Row) => RowKey
}

const size = 10

/** One tab of favourites. What is none any more stays in its place until the list is loaded anew. */
export function useFavourites<Row extends { isFavorite?: boolean }>({ current, search, load, keyOf }: FavouriteOptions<Row>) {
  /** What came since the first page, and as what: a list that is renewed asks for its later ones again too. */
  const known = new Map<RowKey, boolean | undefined>()

  const list: ReturnType<typeof usePagedList<Found, Row>> = usePagedList({
    size,
    load(page) {
      // The backend's rows have moved up by those that left since: the next page starts in one that was loaded, or some would be missed.
      const left = list.rows.filter((row) => row.isFavorite === false && known.get(keyOf(row)) !== false).length
      return load(Math.min(page, Math.floor((list.rows.length - left) / size) + 1), size)
    },
    rows({ cardCabinet }, reach) {
      if (reach === size) known.clear()
      const found = (cardCabinet ?? []) as Row[]
      const fresh = found.filter((row) => !known.has(keyOf(row)))
      for (const row of fresh) known.set(keyOf(row), row.isFavorite)
      return { rows: fresh, more: found.length >= size }
    },
    keyOf,
    query: () => search.asked,
    when: current,
  })
  return list
}

/** `type` 7: those that take offers. */
export const askForCards = (page: number, pageSize: number, { search: { searched }, choices }: FavouriteTab, type?: 7) =>
  favoriteCabinetApi.getCardCollectListSearch({ page, pageSize, ...(type && { type }), userID: currentUserId(), ...(searched && { keyword: searched }), ...cabinetFields(choices) })
