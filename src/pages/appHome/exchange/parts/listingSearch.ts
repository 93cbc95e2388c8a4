import type { Prices } from '@/components/search/PriceBar.vue'
import { getStorage, setStorage } from '@/platform/storage'
import type { CabinetSearchBody } from '@/serve/cabinet'
import { AccessSearch, CardAccess, freeCards } from '@/serve/records/cabinet'
import { currentUserId } from '@/utils/account'
import { asTrusted, readJson } from '@/platform/records'

/** The stored search for listed cards. The sort and filter chosen on the page are not stored. */
export type ListingSearch = Omit<CabinetSearchBody, 'page' | 'pageSize'>

const storageKey = 'lastSearchData'

const all = (): ListingSearch => ({
  ascSort: 'desc',
  searchother: currentUserId(),
  sortType: 'rmb_price',
  ...freeCards,
  switchSt: AccessSearch.shown,
})

export function readListingSearch(): ListingSearch {
  const kept = readJson(getStorage(storageKey), asTrusted<ListingSearch>)
  return { ...all(), ...kept, searchother: currentUserId() }
}

function store(search: ListingSearch) {
  setStorage(storageKey, JSON.stringify(search))
  return search
}

export const searchByPrices = ({ priceMin: _lowest, priceMax: _highest, ...search }: ListingSearch, { priceMin, priceMax }: Prices) =>
  store({ ...search, ...(priceMin && { priceMin }), ...(priceMax && { priceMax }) })

/** Stores a search without prices, which finds only cards to exchange. */
export const resetListingSearch = () => store({ ...all(), switchSt: String(CardAccess.exchange) })
