import { asFlag, asNumber, asRecord, asText, type Read } from '@/platform/records'
import type { Flag, ListedPerson } from './user'

export interface Player {
  id: number
  /** The same as `id`. */
  playerId: number
  /** Chinese name; may be empty. */
  cname: string
  /** English name. */
  name: string
  /** Object key or address. */
  img?: string
}

/** A player as chosen for a card; one that was typed has only its `cname`. */
export type ChosenPlayer = Partial<Player> & { checked?: boolean }

const asAttributeOption = asRecord(
  {
    name: asText,
    /** The last digit says 1 only those with it, 2 only those without, 3 all. */
    id: asNumber,
    checked: asFlag,
  },
  'name',
  'id',
)
export type AttributeOption = Read<typeof asAttributeOption>

/** Attributes of a card, or of the cards that somebody prefers, while they are chosen. */
export const asCardFilter = asRecord({
  year: asText,
  brand: asText,
  setName: asText,
  cardSet: asText,
  /** Rookie, 10001 to 10003. */
  rc: asAttributeOption,
  /** Graded, 30001 to 30003. */
  psa: asAttributeOption,
  /** Signed, 20001 to 20003. */
  auto: asAttributeOption,
  /** With a piece of a jersey, 50001 to 50003. */
  patch: asAttributeOption,
})
export type CardFilter = Required<Read<typeof asCardFilter>>

/** 1 only those with it, 2 only those without; absent all. */
type Choice = 1 | 2

/** Which cards a search finds. */
export interface CardChoices {
  /** Signed. */
  sign?: Choice
  /** Rookie. */
  rc?: Choice
  /** Graded. */
  isGrade?: Choice
}

/** A card of the catalogue. */
export interface CatalogueCard {
  id: number
  /** Object key or address. */
  img?: string
  title?: string
  sportId?: number
  year?: string | number
  brand?: string
  setName?: string
  cardSet?: string
  /** The player's Chinese name, then the other one. */
  cplayer?: string
  player?: string
  team?: string
  cardNum?: string
  /** Print run. */
  printNum?: string | number
  rc?: Flag
  auto?: Flag
  patch?: Flag
  isFavorite?: boolean
}

/** What part of the past a price history covers; empty for all of it. */
export type HistoryPeriod = 'week' | 'month' | 'quarter' | 'half' | 'year' | '2year' | ''

export interface PriceHistoryQuery {
  /** Of the catalogue card. */
  id: number
  period: HistoryPeriod
  /** Spelt so here, `isOversea` elsewhere. */
  isOverSea: boolean
  /** Such as "PSA 10"; "RAW" for ungraded copies. */
  grade?: string
}

/** US dollars overseas, yuan at home. */
export interface PriceHistoryPoint {
  /** Begins with "YYYY-MM-DD". */
  tradeDate?: string
  closePrice: number
  highPrice: number
}

export interface GradePopulationQuery {
  /** Of the catalogue card. */
  id: number
  isOversea: boolean
  /** Also "全部" for all of it. */
  period: HistoryPeriod | '全部'
}

export interface GradePopulation {
  /** The grade, such as "BGS 9.5"; "RAW" for ungraded copies. */
  psaList: string
  /** How many copies have it. */
  count: number
}

export interface TradeSearchBody {
  pageNumber: number
  pageSize: number
  keyword: string
  sortType?: 'sold_date' | 'price'
  /** false: newest or dearest first. */
  ascSort?: boolean
  sportId?: number
  /** From and to, -1 for no upper end. Overseas in US dollars, at home in yuan. */
  priceZone?: [number, number]
  /** From and to in Unix seconds, -1 for no upper end. */
  dateZone?: [number, number]
  /** 1 fixed price, 2 auction. */
  bidsType?: number
  /** "eBay", "PWCC", "Alt", "Goldin", "Fanatics" or "Heritage". */
  platform?: string
}

/** A card that was sold. */
export interface SoldTradeRecord {
  /** With "ts" in it for a sale on this platform. */
  id: string
  /** Of the listing; may hold marks of the search. `readSaleTitle` reads it. */
  title?: string
  /** Overseas in US dollars, at home in yuan. */
  price?: number | string
  /** Above 0 it was auctioned; auctions of this platform say `currBidIndex`. */
  bids?: number
  currBidIndex?: number
  /** The first present of `image`, `imageUrl`, `img` and `imgOss` is the picture: object key or address. */
  image?: string
  imageUrl?: string
  img?: string
  imgOss?: string
  /** Date of the sale under one of these names; the first 10 characters are shown. */
  sold_date?: string
  soldDate?: string
  /** Where it was sold; "ts" for this platform. */
  platform?: string

  // Trades of a checklist card
  /** For a report, with `cardsetItemID`. */
  tradeId?: string | number
  cardsetItemID?: number
  /** 0 overseas in US dollars, 1 at home in yuan. */
  tradePosition?: number
  /** Still being auctioned, under one of these names. */
  auction?: Flag
  isAuction?: Flag
  /** As in `AuctionListItem`. */
  isDelayAuctionType?: number | string | null
  /** Unix seconds. */
  rawTimeEnd?: number
  auctionEnd?: number
  bidAddCnt?: number
}

export interface CardTradesQuery {
  /** Of the catalogue card. */
  id: number
  isOversea: boolean
  pageNumber: number
  pageSize: number
  period?: HistoryPeriod | '全部'
  sortType: 'sold_date' | 'price'
  ascSort?: boolean
  grade?: string
}

export interface SearchTag {
  id: number
  /** The words. */
  Tag: string
}

export interface UserSearchBody {
  page: number
  pageNumber?: number
  pageSize: number
  keyword: string
  /** 1 = brokers only. */
  agentLevel?: number
}

export interface FoundUser extends ListedPerson {
  userId: number
  /** How many users follow this user. */
  follows?: number
  credit?: number
}

/** Where a photo shows a card. */
export interface CardDetection {
  /** Left, top, right and bottom as fractions of the photo's size. */
  bbox?: [number, number, number, number]
}

/** A checklist card that fits a photo, best first. */
export interface ImageSearchMatch {
  /** The checklist card's id. */
  id: number
  /** The first present one is the picture. */
  image?: string
  imageUrl?: string
  img?: string
  title?: string
  brand?: string
  setName?: string
  printNum?: string | number
  rc?: Flag
  auto?: Flag
  patch?: Flag
}

/** What the user says about a search by photo. */
export interface PhotoSearchFeedback {
  /** The text, then each ticked reason behind a comma. */
  eventContent: string
  eventType: 0
  imageUrl: string
}

/** A background for a poster. */
export interface PlacardTemplate {
  /** Object key or address. */
  placardOss: string
  /**
   * For cards "left,top,right,bottom" in rpx: left and top of the card's place, right and bottom of the QR code's.
   * For auctions JSON text with `top`, `bottom`, `titleColor`, `backgroundColor`, `btnBacColor`, `btnColor` and `priceColor`.
   */
  placardPicVector?: string
  /** For auctions: 1 = a plain background without a vector. */
  placardPicCount?: number
}

/** How far the choice of checklist cards has come. */
export interface IllustratedFilter {
  sportId?: number
  year?: number
  brand?: string
  setName?: string
}

export interface IllustratedCount {
  /** Only while no sport is chosen. */
  sportId?: number
  /** Afterwards: the next level's value. */
  label?: string
  /** Number of checklist cards. */
  value: number
}

/** Sends cards into a chat. */
export interface ShowCardToUserBody {
  /** Joined by commas. */
  cabinetIds: string
  content: string
  /** One or the other. */
  targetUserIDS?: string[]
  targetTidS?: string[]
}

/** A post, with its author. */
export interface NotesItem extends ListedPerson {
  notesId: number
  notesTitle?: string
  /** The cover: object key or address. */
  converImgs?: string
  userId: number
  /** The signed-in user likes it. */
  isLike?: boolean
  notesLikeCount?: number

  // Only in the post itself
  /** Markup. */
  content?: string
  /** With the carrier's name in it; `stripCarrierName` before it is shown. */
  ipRegion?: string
  /** The signed-in user follows the author. */
  isFollow?: boolean
}
