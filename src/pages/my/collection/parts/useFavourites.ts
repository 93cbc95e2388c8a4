import { usePagedList, type RowKey } from '@/components/list/usePagedList'
import type { TabSearch } from '@/components/list/useTabSearch'
import type { CardChoices } from '@/components/search/choices'
import { cabinetFields } from '@/components/search/searchFields'
import { favoriteCabinetApi } from '@/serve/favoriteCabinet'
import type { LoadOptions, Loaded } from '@/serve/operation'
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
  load: (page: number, pageSize: number, loadOptions: LoadOptions) => Loaded<Found>
  /** Also names what is found: auctions, cards or listings. */
  keyOf: (row: Row) => RowKey
}

/** One tab of favourites. What is none any more keeps its place, to be one again, until the list is loaded anew. */
export const useFavourites = <Row extends { isFavorite?: boolean }>({ current, search, load, keyOf }: FavouriteOptions<Row>) =>
  usePagedList({
    load,
    // Some come without saying so.
    rows: ({ cardCabinet }: Found) => cardCabinet?.map((row) => ({ ...(row as Row), isFavorite: true })),
    keyOf,
    query: () => search.searchCount,
    when: current,
    keepRow: ({ isFavorite }) => !isFavorite,
    ownBusiness: true,
  })

/** `type` 7: those that take offers. */
export const askForCards = (
  page: number,
  pageSize: number,
  loadOptions: LoadOptions,
  { search: { searched }, choices }: FavouriteTab,
  type?: 7,
) =>
  favoriteCabinetApi.getCardCollectListSearch(
    {
      page,
      pageSize,
      ...(type && { type }),
      userID: currentUserId(),
      ...(searched && { keyword: searched }),
      ...cabinetFields(choices),
    },
    loadOptions,
  )
