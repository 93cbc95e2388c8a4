import { asRecord, asText, type Read } from '@/platform/records'
import type { CardChoices } from './card'
import type { Flag, ListedPerson } from './user'

export interface Sport {
  id: number
  /** Chinese name. In `sportArray` of the `user` store: both names, such as "篮球/Basketball". */
  name: string
  ename: string
  /** URL of the icon. */
  imgs?: string
}

/** Values of a card's `type`. */
export const CardType = { ordinary: 0, forOffers: 7 } as const

export const CardStatus = {
  held: 0,
  /** Listed for exchange or for offers. */
  listed: 1,
  /** Part of a trade: the card can't be changed. */
  trading: 2,
} as const

/** Values of a card's `switchSt`: whether other users see the card, and how they can get it. */
export const CardAccess = { hidden: 0, shown: 4, sale: 5, exchange: 6, saleOrExchange: 7 } as const

/** Values for `switchSt` in searches: several `CardAccess` codes, comma-separated. */
export const AccessSearch = {
  shown: '4,5,6,7',
  sale: '5,7',
  exchange: '6,7',
  saleOrExchange: '5,6,7',
  /** All visible cards except those that are only for sale. */
  notJustSale: '4,6,7',
} as const

/** Search fields for ordinary cards that are not part of a trade. */
export const freeCards = { type: CardType.ordinary, status: '0,1' } as const

/** `subType` of jerseys and memorabilia. */
export const jersey = 2
export const isJersey = ({ subType }: { subType?: number }) => Number(subType) === jersey

/** Additional data of a card. Written by the owner's app and read by other users, so the content can't be trusted. */
export const asCardExtras = asRecord({
  /** URL of the file that describes the card's 3D model. */
  modelUrl: asText,
})
export type CardExtras = Read<typeof asCardExtras>

/** Attributes of a card, both stored and while it is edited. */
interface CardAttributes {
  /** 0 = none. */
  sportId?: number
  /** First year of the season. */
  year?: string
  /** The manufacturer. */
  brand?: string
  setName?: string
  cardSet?: string
  /** "中文名/Latin name" of each player, comma-separated. */
  player?: string
  /** Ids of the players that have one, comma-separated. */
  playerIds?: string
  /** Print run of a numbered card. */
  printNoS?: string
  /** Rookie: 0 or 1, like `auto` and `patch`. */
  rc?: number
  /** Signed. */
  auto?: number
  /** With a piece of a jersey. */
  patch?: number
  /** Only for ungraded cards: 1 "通行品" (good), 2 "瑕疵品" (flawed). */
  quality?: number
  /** Only for graded cards: company and score, such as "PSA 10". */
  grade?: string
  /** Number on the grading label. */
  barcodeId?: string
  /** Number of the platform's own authentication. */
  authenticNumber?: string
}

/** Fields that a card in a cabinet and a listing for offers have in common. */
export interface HeldCard {
  title?: string
  /** More pictures, comma-separated; may be empty. */
  extImgs?: string
  /** Yuan. */
  rmbPrice?: number
  /** JSON text when the record is a listing. */
  jsonData?: CardExtras | string | null
  /** "YYYY-MM-DD HH:mm:ss"; "0001-01-01 00:00:00" means never. */
  onSaleExpireTs?: string
  /** Listing period in days: 15 or 30. */
  onLineDay?: number
  isFavorite?: boolean
  /** Above 0: the card is in the transfer warehouse. Other cards can't be listed on eBay. */
  wareCabinetId?: number
  subType?: number
  /** 1 = taken down. */
  isDeleted?: number
}

/** A card in a user's cabinet. Lists with cards of several users include the owner's name and avatar. */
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
  /** Object keys or URLs of front and back, comma-separated. */
  imgs: string
  /** Only in recommendations: shown in place of `rmbPrice` unless 0. */
  price?: number
  /** Print run, as shown in the card's details. */
  printNo?: string
  /** Other than 0: pinned to the top of the cabinet. */
  sortId?: number
  /** Id of the card's listing for offers. */
  offerId?: number
  /** The owner's credit score. */
  credit?: number
  /** Set while the card is in an auction whose end is extended by late bids. */
  isDelayAuctionType?: Flag

  // Cards entered for the exchange market
  /** Id of the matching catalogue card. */
  cardsetItemId?: number
  img?: string
  /** Grading company. */
  psa?: string
  /** The grade, despite the name. Lists use `psaCompany`, the card's details `PsaCompany`. */
  psaCompany?: string
  PsaCompany?: string
  psaCompanyIndex?: number
  comment?: string
}

export interface CabinetCardPage {
  /** Absent or empty after the last page. */
  cardCabinet?: CabinetCard[] | null
  total?: number
}

/** A card as sent by the card editor. */
export interface CabinetCardEntry extends CardAttributes {
  imgs: string
  /** Empty when there are none. */
  extImgs?: string
  desc?: string
  /** Only for cards that take offers. */
  title?: string
  /** Yuan. */
  rmbPrice: number
  switchSt?: number
  /** Only with `switchSt` 6. */
  onLineDay?: number
  /** JSON text of `CardExtras`. */
  jsonData?: string
}

/** Changes one card. Absent fields keep their values. */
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
  /** The grade, despite the name. */
  psaCompany?: string
}

/** A card that is missing in the catalogue, submitted for review. */
export interface ManualCardForm {
  /** Object key. */
  img: string
  title: string
  comment: string
  /** Grading company (`psa`) and grade (`psaCompany`), both or neither. Each index is the position in the form's list. */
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
  /** Searches use `page`, groups use `pageNumber`. */
  page?: number
  pageNumber?: number
  pageSize: number
  /** The owner of the cabinet. */
  userID?: number
  /** Same as `userID`; used when editing a group and for the cards of a trade. */
  userId?: number
  /** Id of the signed-in user, to search only other users' cards. */
  searchother?: number
  /** Allowed values of the card's `status`, comma-separated. `switchSt` likewise. */
  status?: string
  switchSt?: string
  type?: number
  subType?: number
  /** The text that the user searches for, followed directly by `cardType`. */
  keyword?: string
  /** Same as `keyword`, for the search of jerseys. */
  keyWord?: string
  /** Chinese names of sports, comma-separated. */
  cardType?: string
  /** "rmb_price", "on_sale_expire_ts", or both comma-separated. `ascSort` has one part for each. */
  sortType?: string
  ascSort?: string
  /** Whole yuan. */
  priceMin?: number
  priceMax?: number
  cabinetGroupID?: number
  /** Cabinet ids of cards to return first, comma-separated. */
  topCabinetIds?: string
  fromPage?: 'homePage'
  /** Hides the loading indicator, for operations that leave this to the caller. */
  hideLoading?: boolean
}

export interface CabinetTotalInfo {
  /** Number of cards. */
  total?: number
  /** Total value in yuan. */
  totalRmb?: number | string
  nickName?: string
}

/** A named group of cards in a cabinet. */
export interface CabinetGroup {
  cabinetGroupID: number
  userCabinetGroupName: string
  cardCount?: number
  /** Some of the group's cards, for a preview. */
  threadCardList?: CabinetCard[] | null
}

export interface GroupUpdate {
  cabinetGroupID: number
  cabinetGroupName?: string
  addCabinetIds?: number[]
  delCabinetIds?: number[]
}

/** Searches for set names, card sets, players and teams. */
export interface AttributeQuery {
  keywords: string
  /** Comma-separated. */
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

/** A graded card, looked up by the number on its label. */
export interface GradingLookupResult {
  /** Number on the grading label. When present, even if empty, the lookup was by the platform's authentication number. */
  psaBarcode?: string
  setName?: string
  /** As named by the grading company, such as "BASKETBALL CARDS". */
  sport?: string
  year?: string
  brand?: string
  player?: string
  cardSet?: string
  cardNum?: string
  printNoS?: string
  /** The grading company's term and the score, separated by a space. */
  grade?: string
  /** Front. */
  img?: string
  imgBack?: string
  /** A list, or comma-separated. */
  extImgs?: string[] | string
  /** One line that describes the card. */
  brandDetail?: string
  jsonData?: CardExtras & {
    /** Needed by `getPsaItemImg`. */
    certID?: string | number
    /** PSA: number of copies with this grade, and with a higher one. */
    pop_down?: number
    pop_down_higher?: number
    /** BGS: number of copies with grade 8.5, 9, 9.5, 10, and 10 with a black label. */
    pop_85?: number
    pop_9?: number
    pop_95?: number
    pop_10?: number
    pop_10_black?: number
  }

  // Only "PSA&DNA"
  /** Number of the certificate. */
  id?: string | number
  /** Kind of object, when `sport` is absent. */
  item?: string
  /** The player. */
  primarySubject?: string
}

/** Attributes of a card recognised in a photo. */
export interface CardRecognitionResult {
  /** English name. */
  sport?: string
  year?: string
  brand?: string
  setName?: string
  cardSet?: string
  printNoS?: string
  /** Comma-separated. */
  player?: string
  rc?: Flag
  auto?: Flag
  patch?: Flag
}

export interface PhotoTradeQuery {
  url: string
  /** 1 compares mainly colours, 0 mainly the picture. */
  weightColor?: number
  locationType?: 'oversea' | 'domestic'
}

/** Reports the user's interest in a card or group to the recommendation service. */
export interface Feedback {
  /** The card's `cabinetId`, or the group's id. */
  itemId: number
  /** "like": added to favourites or opened; "bid": contacted the seller; "read": was shown. */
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
  /** Ids of hidden brokers, comma-separated. */
  blackAgentIds?: string
  /** Values of the auctions' `isDelayAuctionType`. */
  searchAuctionType?: number[]
  /** Unix seconds when the first page was loaded; later pages repeat it. */
  timestamp?: number
  fromPage?: 'homePage'
}
