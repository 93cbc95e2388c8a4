import { completeAuctions } from './auction'
import { del, get, post, put, type Current } from './operation'
import type { AuctionListItem } from './records/auction'
import type {
  AgentAuctionSearchBody,
  AttributeQuery,
  CabinetCard,
  CabinetCardEntry,
  CabinetCardPage,
  CabinetCardUpdate,
  CabinetGroup,
  CabinetSearchBody,
  CabinetTotalInfo,
  CardExtras,
  CardRecognitionResult,
  CatalogueCardEntry,
  Feedback,
  GradingCompany,
  GradingLookupResult,
  GroupUpdate,
  ManualCardForm,
  PhotoTradeQuery,
  RecommendFeedback,
  Sport,
  Team,
} from './records/cabinet'
import type { Player, SoldTradeRecord } from './records/card'
import type {
  CardValuationPoint,
  CardValuationQuery,
  ChecklistCardDetail,
  ChecklistFacetQuery,
  ChecklistFacets,
  ChecklistListItem,
  ChecklistListQuery,
  ChecklistTradeHistory,
  MarketOpportunityItem,
  MarketOpportunityQuery,
  PlayerGroup,
  PriceIndexQuery,
  PriceIndexSeries,
  TradeDataQuery,
  TradeErrorReport,
} from './records/checklist'
import type { EbayOfferBid } from './records/quotation'

export type * from './records/cabinet'
export type * from './records/checklist'

const hideLoading = true

export const cabinetApi = {
  // Cards of a cabinet
  /** Shows the loading indicator unless the search has `hideLoading`. */
  getCardLibraryList: post<CabinetSearchBody, CabinetCardPage>('/search/cabinetItem', {
    from: (data) => ({ data, hideLoading: data.hideLoading === true }),
  }),
  getCardLibraryDetail: get<{ cabinetId: number }, CabinetCard>('/api/v2/cabinet/detail', { hideLoading }),
  /** `notifyToUser`: id of a user to notify of the new cards. */
  addCardLibrary: post<{ cards: CabinetCardEntry[]; notifyToUser?: number | string } | CatalogueCardEntry>('/api/v2/cabinet/card'),
  updateCardLibrary: put<{ cardsUpdateDetail: Current<CabinetCardUpdate>[] } | Current<CatalogueCardEntry & { cabinetId: number }>>(
    '/api/v2/cabinet/card',
  ),
  delCardCabinetCard: del<{ cabinetIds: number[] }>('/api/v2/cabinet/deleteItems'),
  stickyCard: post<{ cabinetId: number; IsTop: boolean }>('/api/v2/cabinet/topCard', { hideLoading }),
  /** The totals of the signed-in user's cabinet. */
  getTotalInfo: get<void, CabinetTotalInfo>('/api/v2/cabinet/totalInfo'),
  getOtherTotalInfo: post<{ userId: number }, CabinetTotalInfo>('/api/v2/cabinet/totalInfo', { hideLoading }),
  /** The user's cards for sale or exchange. */
  getOnSaleList: post<{ userId: number }, CabinetCardPage>('/api/v2/cabinet/getOnSaleList'),
  manualEntryCard: post<ManualCardForm>('/api/v2/cabinet/audit'),
  /** Turns a card that takes offers into an ordinary card. */
  updateQuoteCardLibrary:
    post<Current<Omit<CabinetCardEntry, 'jsonData'> & { cabinetId: number; jsonData?: CardExtras }>>('/api/v3/bidorder/card/toNormal'),

  // Attributes of cards
  getSportsList: get<void, Sport[]>('/api/list/sports', { hideLoading }),
  getCardSet: get<AttributeQuery, { name?: string[] | null }>('/search/cardSet'),
  getPlayer: get<
    AttributeQuery & {
      /** Returns players with the most cards first. */
      isOrderByCardCount?: boolean
    },
    { players?: Player[] | null }
  >('/search/player', {
    hideLoading,
  }),
  getSetName: get<AttributeQuery, { name?: string[] | null }>('/search/setName'),
  getTeam: get<AttributeQuery, { teams?: Team[] | null }>('/search/team'),

  // Graded cards and photos
  getPsaItem: post<{ number: string; psaCompany: GradingCompany }, GradingLookupResult>('/search/getPsaItem', { timeout: 30000 }),
  /** Fetches the grading company's pictures when `getPsaItem` returned none. */
  getPsaItemImg: post<
    { certID?: string | number; number: string; psaCompany: GradingCompany },
    Pick<GradingLookupResult, 'img' | 'imgBack' | 'extImgs'> | null
  >('/search/getPsaItemImg', { hideLoading }),
  /** `url`: URLs of front and back, comma-separated; commas within a URL as "%2C". Without a reply, resolves with code 500. */
  getCardInfoByImg: post<{ url: string }, CardRecognitionResult>('/search/getCardInfoByImg', { hideLoading, timeout: 15000 }),
  getCardTradeInfoByImg: post<PhotoTradeQuery, SoldTradeRecord[]>('/search/getCardTradeInfoByImg', { hideLoading, timeout: 30000 }),

  // Groups of a cabinet
  getGroup: get<{ targetUserId: number }, CabinetGroup[]>('/api/v2/cabinet/group/tagsInfo', { hideLoading }),
  /** Returns all cards when `cabinetGroupID` is absent. */
  getGroupDetail: post<CabinetSearchBody, CabinetCardPage>('/api/v2/cabinet/group/tagsDetail', { hideLoading }),
  /** All cards of the cabinet, to choose the cards of a group. */
  tagsAllCardInfo: post<CabinetSearchBody, (CabinetCard & { isInGroup?: boolean })[]>('/api/v2/cabinet/group/tagsAllCardInfo', {
    hideLoading,
  }),
  addGroup: post<{ cabinetGroupName: string; cabinetIds: number[] }>('/api/v2/cabinet/group/tags', { hideLoading }),
  updateGroup: put<GroupUpdate>('/api/v2/cabinet/group/tags', { hideLoading }),
  /** Deletes only the group: its cards stay in the cabinet. */
  deleteGroup: del<number, unknown, void>('/api/v2/cabinet/group/:cabinetGroupID', {
    hideLoading,
    from: (cabinetGroupID) => ({ params: { cabinetGroupID } }),
  }),
  /** `groupInfo`: rank by group id; the highest rank comes first. */
  rankTags: post<Current<{ groupInfo: Record<number, number> }>>('/api/v2/cabinet/group/rankTags', { hideLoading }),

  // Feedback for the recommendations, sent in the background
  getFeedback: post<Feedback>('/api/v2/rec/feedback/order/:itemId/:feedbackType', {
    hideLoading,
    from: (data) => ({ params: { ...data }, data }),
  }),
  getGroupFeedback: post<Feedback>('/api/v2/rec/feedback/group/:itemId/:feedbackType', {
    hideLoading,
    from: (data) => ({ params: { ...data }, data }),
  }),
  getMoreFeedback: post<RecommendFeedback>('/api/v2/rec/feedback/batch', { hideLoading }),

  searchAgentAuctionItem: post<AgentAuctionSearchBody, { cardCabinet?: AuctionListItem[] | null; total?: number }>(
    '/search/searchAgentAuctionItem',
    { hideLoading, completeWithTime: completeAuctions },
  ),
  queryEbayOfferDetail: get<{ offerId: number; page: number; pageSize: number }, { data?: EbayOfferBid[] | null; total?: number }>(
    '/api/v3/bidorder/queryEbayOfferDetail',
    { hideLoading },
  ),

  // The checklist and its prices
  getHotTopPlayers: get<{ sportId: number; limit: number }, Player[]>('/api/v2/checklist/hotTopPlayers'),
  /** The first players for each initial letter. */
  getInitPlayers: get<{ sportId: number }, PlayerGroup[]>('/api/v2/checklist/initialPlayers'),
  getMorePlayers: get<{ sportId: number; initialLetter: string; page: number; pageSize: number }, Player[]>('/api/v2/checklist/players'),
  /** The values that each filter still offers. */
  getCheckList: post<ChecklistFacetQuery, ChecklistFacets>('/api/v2/checklist/search'),
  getChecklistList: post<ChecklistListQuery, { list?: ChecklistListItem[] | null }>('/api/v2/checklist/list'),
  geMarketOpportunity: post<MarketOpportunityQuery, { list?: MarketOpportunityItem[] | null }>('/api/v2/checklist/marketOpportunity'),
  getTradeData: post<TradeDataQuery, { tradeList?: SoldTradeRecord[] | null }>('/api/v2/checklist/tradeData', { timeout: 10000 }),
  getCheckListIndex: post<PriceIndexQuery, PriceIndexSeries>('/api/v2/checklist/index', { timeout: 30000 }),
  getCheckListDetail: get<number, ChecklistCardDetail, void>('/api/v2/checklist/:tempId', { from: (tempId) => ({ params: { tempId } }) }),
  getCardValue: get<CardValuationQuery, { dailyValuation?: CardValuationPoint[] | null }>('/api/v2/checklist/card/valuationV2'),
  getTradeHistory: get<{ tempId: number; days?: number; value?: number }, ChecklistTradeHistory>('/api/v2/checklist/tradeHistory'),
  pushErrReport: post<TradeErrorReport>('/api/v2/checklist/tradeData/errReport'),
}
