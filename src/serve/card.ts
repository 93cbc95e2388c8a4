import type { CardPriceItem } from './home'
import { del, get, post } from './operation'
import type { CabinetCardPage, CabinetSearchBody, CabinetTotalInfo } from './records/cabinet'
import type {
  CardDetection,
  CardTradesQuery,
  CatalogueCard,
  FoundUser,
  GradePopulation,
  GradePopulationQuery,
  IllustratedCount,
  IllustratedFilter,
  ImageSearchMatch,
  NotesItem,
  PhotoSearchFeedback,
  PlacardTemplate,
  PriceHistoryPoint,
  PriceHistoryQuery,
  SearchTag,
  ShowCardToUserBody,
  SoldTradeRecord,
  TradeSearchBody,
  UserSearchBody,
} from './records/card'

export type * from './records/card'

const hideLoading = true

interface NotesQuery {
  pageNumber: number
  pageSize: number
  hideLoading?: boolean
}

export const cardApi = {
  // Cards of the catalogue
  getCardDetail: get<number, CatalogueCard, void>('/api/v2/card/detail/:cardId', { from: (cardId) => ({ params: { cardId } }) }),
  getCardPrice: post<PriceHistoryQuery, { tradeInfo?: PriceHistoryPoint[] | null }>('/api/v2/card/hist'),
  /** Number of copies for each grade. */
  getPsaList: get<GradePopulationQuery, { psaInfo?: GradePopulation[] | null }, GradePopulationQuery & { version: number }>(
    '/api/v2/card/psaList/:cardId',
    { from: (query) => ({ params: { cardId: query.id }, data: { ...query, version: 2 } }) },
  ),
  /** Reports a wrong field of a card. `value`: the field's current, wrong value. */
  errReport: post<{ cardId: number; key: string; value: unknown }, unknown, { key: string; value: unknown }>(
    '/api/v2/card/errReport/:cardId',
    {
      from: ({ cardId, ...data }) => ({ params: { cardId }, data }),
    },
  ),

  // Sold cards
  getSearchResult: post<TradeSearchBody, CardPriceItem[]>('/search/cardsetsByTxt', { hideLoading }),
  getSearchLocalTradeResult: post<TradeSearchBody, SoldTradeRecord[]>('/search/localTrade', { hideLoading }),
  getSearchOverseaTradeResult: post<TradeSearchBody, SoldTradeRecord[]>('/search/overseaTrade', { hideLoading }),
  /** The sales of one catalogue card. */
  getTradeDetail: post<CardTradesQuery, { tradeInfo?: SoldTradeRecord[] | null }>('/api/v1/card/detailTrade'),
  /** Takes the sale's `id`. */
  errReportDetailTrade: post<{ id: string; isOversea: boolean }>('/api/v2/card/errReport/detailTrade'),
  toErrTradeReport: post<PhotoSearchFeedback>('/api/v2/card/errTradeReport'),

  // Searches
  getSearchHistoryTag: get<void, { userSearchTag?: SearchTag[] | null; hotTags?: SearchTag[] | null }>('/api/v2/card/search/tags'),
  /** `tagId` 0 deletes the user's whole search history. */
  delSearchHistoryTag: del<{ tagId: number }>('/api/v2/card/search/tags'),
  searchUser: post<UserSearchBody, { usersNickNameList?: FoundUser[] | null }>('/search/userNickName', { hideLoading }),
  /** Never shows the loading indicator, unlike `getCardLibraryList` of `cabinetApi`. */
  getCardLibraryList: post<CabinetSearchBody, CabinetCardPage>('/search/cabinetItem', { hideLoading }),
  /** Other users' cards, both for sale and only on display. Resolves with code 500 when there was no reply. */
  getOnSaleListBySearch: post<CabinetSearchBody, CabinetCardPage>('/search/cardListings', {
    from: (data) => ({ data, hideLoading: data.hideLoading }),
  }),

  // Photos, passed as URL
  getCardDetectionByImg: post<{ url: string }, CardDetection[]>('/search/getCardDetectionByImg', { hideLoading, timeout: 4000 }),
  getCheckListImageSearch: post<{ img: string }, { list?: ImageSearchMatch[] | null }>('/api/v2/checklist/imageSearch'),

  /** `placardType`: 1 for one card, 2 for two cards of a cabinet. */
  getPlacard: post<{ placardType: 1 | 2 } | { tagInfo: 'auction' }, { placardList?: PlacardTemplate[] | null }>(
    '/api/v2/systemConfig/placardEx',
  ),
  getSportIllustrated: post<IllustratedFilter, IllustratedCount[]>('/api/v2/systemConfig/sportFilterIllustrated'),
  /** Shows the loading indicator, unlike `getOtherTotalInfo` of `cabinetApi`. */
  getTotalInfo: post<{ userId: number }, CabinetTotalInfo>('/api/v2/cabinet/totalInfo'),
  showCabientToUser: post<ShowCardToUserBody>('/api/v2/user/showCabientToUser'),

  // Posts
  getNotesList: get<NotesQuery, NotesItem[]>('/api/v2/notes/list', { from: (data) => ({ data, hideLoading: data.hideLoading }) }),
  getNotesDetail: get<number, NotesItem, void>('/api/v2/notes/:notesId', { from: (notesId) => ({ params: { notesId } }) }),
  /** Likes the post, or removes the like. Returns the new number of likes. */
  praiseNotes: post<{ notesId: number }, number>('/api/v2/notes/praiseNotes', { hideLoading }),
  // No page publishes or comments on posts yet, so the backend's fields for a comment are unknown here.
  addNotes: post<Partial<NotesItem>>('/api/v2/notes/add'),
  addComments: post<object>('/api/v2/comments/add'),
  getFirstNotesComments: get<object>('/api/v2/comments/firstList'),
  getSecondNotesComments: get<object>('/api/v2/comments/secondList'),
  getCommentsNum: get<number, unknown, void>('/api/v2/notes/comments/:notesId', { from: (notesId) => ({ params: { notesId } }) }),
}
