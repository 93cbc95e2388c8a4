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
  /** The tab is selected. */
  current: boolean
  search: TabSearch
  choices: CardChoices
  /** A keyword or a filter is active. */
  searching: boolean
}

interface FavouriteOptions<Row> {
  current: () => boolean
  search: TabSearch
  load: (page: number, pageSize: number, loadOptions: LoadOptions) => Loaded<Found>
  /** Its parameter type also sets the type of the rows. */
  keyOf: (row: Row) => RowKey
}

/** The list of one tab. Removed favourites keep their place until the next refresh, so that the user can add them again. */
export const useFavourites = <Row extends { isFavorite?: boolean }>({ current, search, load, keyOf }: FavouriteOptions<Row>) =>
  usePagedList({
    load,
    // The backend leaves out `isFavorite` in some rows.
    rows: ({ cardCabinet }: Found) => cardCabinet?.map((row) => ({ ...(row as Row), isFavorite: true })),
    keyOf,
    query: () => search.searchCount,
    when: current,
    keepRow: ({ isFavorite }) => !isFavorite,
    ownRecords: true,
  })

/** `type` 7: cards listed for offers. */
export const loadFavouriteCards = (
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
