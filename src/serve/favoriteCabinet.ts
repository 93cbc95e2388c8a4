import type { CabinetCard, Sport } from './cabinet'
import { del, get, post } from './operation'
import type { OfferListing } from './order'
import type { CardChoices } from './records/card'

/** Searches the user's favourite cards. */
export interface FavouriteCardQuery extends CardChoices {
  page: number
  pageSize: number
  userID: number
  /** 7 = cards that take offers. */
  type?: number
  status?: string
  switchSt?: string
  keyword?: string
  sortType?: string
  /** "asc" or "desc". */
  ascSort?: string
  /** Yuan, like `priceMax`. */
  priceMin?: number
  priceMax?: number
  /** Chinese names of the sports, comma-separated. */
  cardType?: string
}

/** The user's favourite cards. `itemId` is the card's `cabinetId`. */
export const favoriteCabinetApi = {
  addToCardCollectList: post<{ itemId: number }>('/api/v2/cabinet/favorite'),
  delCardCollectList: del<{ itemId: number }, unknown, void>('/api/v2/cabinet/favorite?itemId=:itemId', {
    hideLoading: true,
    from: ({ itemId }) => ({ params: { itemId } }),
  }),
  /** Returns `OfferListing` records when `type` is 7. */
  getCardCollectListSearch: post<FavouriteCardQuery, { cardCabinet?: CabinetCard[] | OfferListing[] | null }>('/search/favoriteCabinet', {
    hideLoading: true,
  }),
  getSportsList: get<void, Sport[]>('/api/list/sports', { hideLoading: true }),
}
