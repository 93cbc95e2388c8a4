import type { CabinetCard } from './cabinet'
import { del, get, post } from './operation'

/** What a tap on a banner opens. */
export const BannerTarget = { person: 2, group: 3, page: 4, picture: 5, miniProgram: 6 } as const

export interface SystemBanner {
  /** Address of the picture. */
  bannerImg: string
  /** Ids of people, the chat's id of a group, a page, or the picture with its mini program. */
  bannerTarget: string
  /** A `BannerTarget`. */
  bannerTargetType: number
}

/** A catalogue card with its last prices. */
export interface CardPriceItem {
  cardItemId?: number
  id?: number
  /** `img` goes before `image`. */
  img?: string
  image?: string
  /** With markup. */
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
  /** Once the user has chosen a sport. */
  SportId?: number
}

export interface RecommendQuery {
  /** What is recommended: "order" for cards to buy or exchange. */
  kind: string
  page: number
  pageSize: number
  /** "bidOrder": cards that take offers. */
  category?: string
  /** No loading indicator; travels to the server too. */
  hideLoading?: boolean
}

export const homeApi = {
  getHomeInfo: get<HomeInfoQuery, { recommendGoodses?: CardPriceItem[] }>('/api/v2/indexInfos'),

  // Favourite cards of the catalogue; those of cabinets and auctions are in `favoriteCabinetApi`
  getCollection: get<void, { itemsInfo?: CardPriceItem[] }>('/api/v2/favorite'),
  /** Takes the card's `cardItemId`. */
  addCollection: post<{ itemId: number }>('/api/v2/favorite'),
  /** Takes the card's `cardItemId`. */
  delCollection: del<number, unknown, void>('/api/v2/favorite/:id', { from: (id) => ({ params: { id } }) }),

  getRecommendList: get<RecommendQuery, CabinetCard[], Omit<RecommendQuery, 'kind'>>('/api/v2/rec/:kind', {
    from: ({ kind, ...data }) => ({ params: { kind }, data, hideLoading: data.hideLoading }),
  }),
  getBanner: get<void, { systemBanner?: SystemBanner[] }>('/api/v2/systemConfig/systemBanner', { hideLoading: true }),
}
