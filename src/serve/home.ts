import type { CabinetCard } from './cabinet'
import { del, get, post } from './operation'

export const BannerTarget = { person: 2, group: 3, page: 4, picture: 5, miniProgram: 6 } as const

export interface SystemBanner {
  bannerImg: string
  /** Depends on `bannerTargetType`: user ids, the id of a group in the chat service, a page, or a picture with its mini program. */
  bannerTarget: string
  /** A `BannerTarget`. */
  bannerTargetType: number
}

/** A catalogue card with its last prices. */
export interface CardPriceItem {
  cardItemId?: number
  id?: number
  /** `img` takes precedence over `image`. */
  img?: string
  image?: string
  /** Contains HTML markup. */
  title?: string
  /** US dollars. */
  lastSoldPrice?: number
  lastSoldDate?: string
  /** Yuan. */
  localLastSoldPrice?: number
  localLastSoldDate?: string
  isFavorite?: boolean
}

export interface HomeInfoQuery {
  pageNumber: number
  pageSize: number
  sportId: number
  /** Same as `sportId`; sent only after the user has chosen a sport. */
  SportId?: number
}

export interface RecommendQuery {
  /** Kind of recommendation, part of the path: "order" for cards to buy or exchange. */
  kind: string
  page: number
  pageSize: number
  /** "bidOrder": cards that take offers. */
  category?: string
  /** Hides the loading indicator. Also sent to the server. */
  hideLoading?: boolean
}

export const homeApi = {
  getHomeInfo: get<HomeInfoQuery, { recommendGoodses?: CardPriceItem[] }>('/api/v2/indexInfos'),

  // Favourite cards of the catalogue; those of cabinets and auctions are in `favoriteCabinetApi`
  getCollection: get<void, { itemsInfo?: CardPriceItem[] }>('/api/v2/favorite'),
  /** `itemId`: the card's `cardItemId`. */
  addCollection: post<{ itemId: number }>('/api/v2/favorite'),
  /** `itemId`: the card's `cardItemId`. */
  delCollection: del<number, unknown, void>('/api/v2/favorite/:id', { from: (id) => ({ params: { id } }) }),

  getRecommendList: get<RecommendQuery, CabinetCard[], Omit<RecommendQuery, 'kind'>>('/api/v2/rec/:kind', {
    from: ({ kind, ...data }) => ({ params: { kind }, data, hideLoading: data.hideLoading }),
  }),
  getBanner: get<void, { systemBanner?: SystemBanner[] }>('/api/v2/systemConfig/systemBanner', { hideLoading: true }),
}
