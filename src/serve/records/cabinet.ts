import { asRecord, asText, type Read } from '@/platform/records'
import type { CardChoices } from './card'
import type { Flag, ListedPerson } from './user'

export interface Sport {
  id: number
  /** Chinese name; in the `user` store's `sportArray` already "篮球/Basketball". */
  name: string
  ename: string
  /** Address of the icon. */
  imgs?: string
}

/** An ordinary card of a cabinet, or one that takes offers. */
export const CardType = { ordinary: 0, forOffers: 7 } as const

export const CardStatus = {
  held: 0,
  /** On the market for exchange, or listed for offers. */
  listed: 1,
  /** In a trade, and not to be changed. */
  trading: 2,
} as const

/** `switchSt`: what others see of a card, and can have it for. */
export const CardAccess = { hidden: 0, shown: 4, sale: 5, exchange: 6, saleOrExchange: 7 } as const

/** What searches take as `switchSt`: the values of the cards, joined by commas. */
export const AccessSearch = {
  shown: '4,5,6,7',
  sale: '5,7',
  exchange: '6,7',
  saleOrExchange: '5,6,7',
  /** All but those that are only for sale. */
  notJustSale: '4,6,7',
} as const

/** For searches: ordinary cards that no trade holds. */
export const freeCards = { type: CardType.ordinary, status: '0,1' } as const

/** `subType` of jerseys and memorabilia. */
export const jersey = 2
export const isJersey = ({ subType }: { subType?: number }) => Number(subType) === jersey

/** More about a card, which its owner's app writes; a trade partner may read it. */
export const asCardExtras = asRecord({
  /** Address of the description of the card's 3D model. */
  modelUrl: asText,
})
export type CardExtras = Read<typeof asCardExtras>

/** What describes a card, in a cabinet and in the form that fills it. */
interface CardAttributes {
  /** 0 = none. */
  sportId?: number
  /** First year of the season. */
  year?: string
  /** Maker. */
  brand?: string
  setName?: string
  cardSet?: string
  /** "中文名/Latin name" of each player, joined by commas. */
  player?: string
  /** Of those players that have one, joined by commas. */
  playerIds?: string
  /** Numbered print run. */
  printNoS?: string
  /** Rookie: 0 or 1, like `auto` and `patch`. */
  rc?: number
  /** Signed. */
  auto?: number
  /** With a piece of a jersey. */
  patch?: number
  /** Of an ungraded card: 1 "通行品", 2 "瑕疵品". */
  quality?: number
  /** Of a graded card: company, blank, score. */
  grade?: string
  /** Number on the grading label. */
  barcodeId?: string
  /** Number of the platform's own authentication. */
  authenticNumber?: string
}

/** What a card in a cabinet and its listing for offers both tell. */
export interface HeldCard {
  title?: string
  /** More pictures, joined by commas; may be empty. */
  extImgs?: string
  /** Yuan. */
  rmbPrice?: number
  /** JSON text where the card came with a listing. */
  jsonData?: CardExtras | string | null
  /** "YYYY-MM-DD HH:mm:ss"; "0001-01-01 00:00:00" means never. */
  onSaleExpireTs?: string
  /** Days on the shelf: 15 or 30. */
  onLineDay?: number
  isFavorite?: boolean
  /** Above 0: the card lies in the transfer warehouse. Others can't go to eBay. */
  wareCabinetId?: number
  subType?: number
  /** 1 = taken off. */
  isDeleted?: number
}

/** A card in a user's cabinet, with its owner where cards of several people stand together. */
export interface CabinetCard extends CardAttributes, HeldCard, ListedPerson {
  cabinetId: number
  /** The owner. */
  userId: number
  /** A `CardType`. */
  type: number
  /** A `CardStatus`. */
  status: number
  /** A `CardAccess`. */
  switchSt: number
  desc?: string
  /** Object keys or addresses of front and back, joined by commas. */
  imgs: string
  /** In recommendations: the price to show instead, unless 0. */
  price?: number
  /** Print run, as details show it. */
  printNo?: string
  /** Not 0: pinned to the top of the cabinet. */
  sortId?: number
  /** Its listing for offers. */
  offerId?: number
  /** The owner's credit score. */
  credit?: number
  /** Not 0: it is in an auction that late bids prolong. */
  isDelayAuctionType?: Flag

  // Cards entered for the exchange market
  /** The card of the catalogue that it is. */
  cardsetItemId?: number
  img?: string
  /** Grading company. */
  psa?: string
  /** Grade: by the first name in lists, by the second in the card's details. */
  psaCompany?: string
  PsaCompany?: string
  psaCompanyIndex?: number
  comment?: string
}

export interface CabinetCardPage {
  /** Absent or empty: no more. */
  cardCabinet?: CabinetCard[] | null
  total?: number
}

/** A card as the editor saves it. */
export interface CabinetCardEntry extends CardAttributes {
  imgs: string
  /** Empty text for none. */
  extImgs?: string
  desc?: string
  /** Only cards that take offers have one of their own. */
  title?: string
  /** Yuan. */
  rmbPrice: number
  switchSt?: number
  /** With `switchSt` 6. */
  onLineDay?: number
  /** JSON text of `CardExtras`. */
  jsonData?: string
}

/** Changes one card; absent fields stay. */
export type CabinetCardUpdate = Partial<CabinetCardEntry> & { cabinetId: number; status?: number }

/** A catalogue card entered for the exchange market. */
export interface CatalogueCardEntry {
  cardsetItemId: number
  title: string
  /** Object key. */
  img: string
  comment?: string
  /** Grading company. */
  psa?: string
  /** Grade. */
  psaCompany?: string
}

/** A card that the catalogue lacks, for review. */
export interface ManualCardForm {
  /** Object key. */
  img: string
  title: string
  comment: string
  /** Grading company and grade, both or neither; the positions are those in the form's lists. */
  psa?: string
  pasIndex: number
  psaCompany?: string
  psaCompanyIndex: number
  sportId: number
  sportType: string
  year: number | string
  brand: string
  setName: string
  cardSet: string
  player: string
  playerId: number
  cplayer: string
  team: string
  teamId: number
  cardNum: string
  printNum: string
  rc: number
  auto: number
  patch: number
  id: null
  isFavorite: boolean
}

export interface CabinetSearchBody extends CardChoices {
  /** Searches count by `page`, groups by `pageNumber`. */
  page?: number
  pageNumber?: number
  pageSize: number
  /** Whose cabinet. */
  userID?: number
  /** The same, for a group that is edited and the cards of a trade. */
  userId?: number
  /** The signed-in user, where the cards of all others are searched. */
  searchother?: number
  /** Values of the card's fields of these names, joined by commas. */
  status?: string
  switchSt?: string
  type?: number
  subType?: number
  /** Followed directly by `cardType`. */
  keyword?: string
  /** The same, by the name that the search of jerseys has known it by. */
  keyWord?: string
  /** Chinese names of sports, joined by commas. */
  cardType?: string
  /** "rmb_price", "on_sale_expire_ts", or both joined by a comma; `ascSort` then has as many parts. */
  sortType?: string
  ascSort?: string
  /** Whole yuan. */
  priceMin?: number
  priceMax?: number
  cabinetGroupID?: number
  /** Ids of cards to put first, joined by commas. */
  topCabinetIds?: string
  fromPage?: 'homePage'
  /** No loading indicator, where the operation leaves it to the caller. */
  hideLoading?: boolean
}

export interface CabinetTotalInfo {
  /** Number of cards. */
  total?: number
  /** What they are worth together, in yuan. */
  totalRmb?: number | string
  nickName?: string
}

/** Cards that a user put together under a name. */
export interface CabinetGroup {
  cabinetGroupID: number
  userCabinetGroupName: string
  cardCount?: number
  /** Some of its cards, for a preview. */
  threadCardList?: CabinetCard[] | null
}

export interface GroupUpdate {
  cabinetGroupID: number
  cabinetGroupName?: string
  addCabinetIds?: number[]
  delCabinetIds?: number[]
}

/** Of names, sets and players. */
export interface AttributeQuery {
  keywords: string
  /** Joined by commas. */
  sportId?: string
  page?: number
  pageSize?: number
}

export interface Team {
  id: number
  name: string
  cname?: string
}

export type GradingCompany = 'PSA' | 'BGS' | 'KVT' | 'SGC' | 'CGC' | 'PSA&DNA' | 'tessakvt'

/** A graded card, found by the number on its label. */
export interface GradingLookupResult {
  /** Present, even empty: the number asked for was that of the authentication, and this is that of the grading. */
  psaBarcode?: string
  setName?: string
  /** In the company's words, such as "BASKETBALL CARDS". */
  sport?: string
  year?: string
  brand?: string
  player?: string
  cardSet?: string
  cardNum?: string
  printNoS?: string
  /** The grader's word, blank, score. */
  grade?: string
  /** Front. */
  img?: string
  imgBack?: string
  /** A list, or joined by commas. */
  extImgs?: string[] | string
  /** The card in one line. */
  brandDetail?: string
  jsonData?: CardExtras & {
    /** For `getPsaItemImg`. */
    certID?: string | number
    /** PSA: how many copies have this grade, and how many a higher one. */
    pop_down?: number
    pop_down_higher?: number
    /** BGS: how many copies have 8.5, 9, 9.5, 10 and 10 with a black label. */
    pop_85?: number
    pop_9?: number
    pop_95?: number
    pop_10?: number
    pop_10_black?: number
  }

  // Only "PSA&DNA"
  /** Number of the certificate. */
  id?: string | number
  /** Kind of the object, for one without `sport`. */
  item?: string
  /** The player. */
  primarySubject?: string
}

/** What a photo says about its card. */
export interface CardRecognitionResult {
  /** English name. */
  sport?: string
  year?: string
  brand?: string
  setName?: string
  cardSet?: string
  printNoS?: string
  /** Joined by commas. */
  player?: string
  rc?: Flag
  auto?: Flag
  patch?: Flag
}

export interface PhotoTradeQuery {
  /** Address of the photo. */
  url: string
  /** 1 looks at the colour first, 0 at the picture. */
  weightColor?: number
  locationType?: 'oversea' | 'domestic'
}

/** Tells the recommendations what the user did with a card or group. */
export interface Feedback {
  /** The card's `cabinetId`, or the group's id. */
  itemId: number
  /** "like": put among the favourites or looked at; "bid": asked the seller; "read": was shown. */
  feedbackType: 'like' | 'bid' | 'read'
}

export interface RecommendFeedback {
  category?: 'auction' | 'bidOrder'
  feedbackType: 'read'
  isGroup: boolean
  itemIds: number[]
}

/** Searches a broker's auctions. */
export interface AgentAuctionSearchBody {
  page: number
  pageSize: number
  agentId?: number
  /** An `AuctionPhase`. */
  orderStatus?: string
  keyword?: string
  sortType?: 'final_price' | 'auction_end' | 'auction_start' | 'bid_cnt'
  ascSort?: 'asc' | 'desc'
  /** Ids of hidden brokers, joined by commas. */
  blackAgentIds?: string
  /** Values of the auctions' `isDelayAuctionType`. */
  searchAuctionType?: number[]
  /** Unix seconds of the first page, repeated for the later ones. */
  timestamp?: number
  fromPage?: 'homePage'
}
