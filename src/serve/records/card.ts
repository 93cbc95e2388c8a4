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
  /** Object key or URL. */
  img?: string
}

/** A player chosen for a card. A typed name has only `cname`. */
export type ChosenPlayer = Partial<Player> & { checked?: boolean }

const asAttributeOption = asRecord(
  {
    name: asText,
    /** The last digit means: 1 only cards with the attribute, 2 only cards without it, 3 all cards. */
    id: asNumber,
    checked: asFlag,
  },
  'name',
  'id',
)
export type AttributeOption = Read<typeof asAttributeOption>

/** Attributes chosen for a card or for card preferences. */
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

/** 1 only cards with the attribute, 2 only cards without it; absent: all cards. */
type Choice = 1 | 2

/** Filters a search by attributes of the cards. */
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
  /** Object key or URL. */
  img?: string
  title?: string
  sportId?: number
  year?: string | number
  brand?: string
  setName?: string
  cardSet?: string
  /** Chinese name of the player; `player` is the Latin name. */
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

/** Period of a price history; empty for the whole history. */
export type HistoryPeriod = 'week' | 'month' | 'quarter' | 'half' | 'year' | '2year' | ''

export interface PriceHistoryQuery {
  /** The catalogue card's id. */
  id: number
  period: HistoryPeriod
  /** This operation spells it with a capital S. */
  isOverSea: boolean
  /** Such as "PSA 10"; "RAW" for ungraded copies. */
  grade?: string
}

/** Prices in US dollars for overseas trades, in yuan for domestic ones. */
export interface PriceHistoryPoint {
  /** Begins with "YYYY-MM-DD". */
  tradeDate?: string
  closePrice: number
  highPrice: number
}

export interface GradePopulationQuery {
  /** The catalogue card's id. */
  id: number
  isOversea: boolean
  /** "全部" also means the whole history. */
  period: HistoryPeriod | '全部'
}

export interface GradePopulation {
  /** The grade, such as "BGS 9.5"; "RAW" for ungraded copies. */
  psaList: string
  /** Number of copies with this grade. */
  count: number
}

export interface TradeSearchBody {
  pageNumber: number
  pageSize: number
  keyword: string
  sortType?: 'sold_date' | 'price'
  /** False: newest or most expensive first. */
  ascSort?: boolean
  sportId?: number
  /** Lower and upper limit; -1 for no upper limit. US dollars for overseas trades, yuan for domestic ones. */
  priceZone?: [number, number]
  /** Start and end in Unix seconds; -1 for no end. */
  dateZone?: [number, number]
  /** 1 fixed price, 2 auction. */
  bidsType?: number
  /** "eBay", "PWCC", "Alt", "Goldin", "Fanatics" or "Heritage". */
  platform?: string
}

/** A card that was sold. */
export interface SoldTradeRecord {
  /** Contains "ts" when the card was sold on this platform. */
  id: string
  /** The listing's title. May contain highlighting of search terms: read it with `readSaleTitle`. */
  title?: string
  /** US dollars for overseas trades, yuan for domestic ones. */
  price?: number | string
  /** Number of bids; above 0 for auctions. This platform's auctions use `currBidIndex`. */
  bids?: number
  currBidIndex?: number
  /** The picture as object key or URL: use the first one present of `image`, `imageUrl`, `img` and `imgOss`. */
  image?: string
  imageUrl?: string
  img?: string
  imgOss?: string
  /** Date of the sale, in either field. The first 10 characters are the day. */
  sold_date?: string
  soldDate?: string
  /** Where the card was sold; "ts" for this platform. */
  platform?: string

  // Trades of a checklist card
  /** Identifies the trade in an error report, together with `cardsetItemID`. */
  tradeId?: string | number
  cardsetItemID?: number
  /** 0 overseas, price in US dollars; 1 domestic, price in yuan. */
  tradePosition?: number
  /** The auction is still running. The backend uses either field. */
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
  /** The catalogue card's id. */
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
  /** The search text. */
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
  /** Number of followers. */
  follows?: number
  credit?: number
}

/** Position of a card in a photo. */
export interface CardDetection {
  /** Left, top, right and bottom as fractions of the photo's size. */
  bbox?: [number, number, number, number]
}

/** A checklist card that matches a photo. Replies list the best match first. */
export interface ImageSearchMatch {
  /** The checklist card's id. */
  id: number
  /** Use the first one present of `image`, `imageUrl` and `img`. */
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

/** The user's feedback on a search by photo. */
export interface PhotoSearchFeedback {
  /** The user's text, then the selected reasons, comma-separated. */
  eventContent: string
  eventType: 0
  imageUrl: string
}

/** A background for a poster. */
export interface PlacardTemplate {
  /** Object key or URL. */
  placardOss: string
  /**
   * For cards "left,top,right,bottom" in rpx: left and top position the card, right and bottom the QR code.
   * For auctions, JSON text with `top`, `bottom`, `titleColor`, `backgroundColor`, `btnBacColor`, `btnColor` and `priceColor`.
   */
  placardPicVector?: string
  /** For auctions: 1 = a plain background without a vector. */
  placardPicCount?: number
}

/** The levels chosen so far: sport, year, brand, set name. */
export interface IllustratedFilter {
  sportId?: number
  year?: number
  brand?: string
  setName?: string
}

export interface IllustratedCount {
  /** Present only while no sport is chosen. */
  sportId?: number
  /** A value of the next level, present once a sport is chosen. */
  label?: string
  /** Number of checklist cards. */
  value: number
}

/** Sends cards into a chat. */
export interface ShowCardToUserBody {
  /** Comma-separated. */
  cabinetIds: string
  content: string
  /** User ids for people, or `targetTidS` for groups: exactly one of them. */
  targetUserIDS?: string[]
  targetTidS?: string[]
}

/** A post, with its author. */
export interface NotesItem extends ListedPerson {
  notesId: number
  notesTitle?: string
  /** Cover picture: object key or URL. */
  converImgs?: string
  userId: number
  /** The signed-in user likes the post. */
  isLike?: boolean
  notesLikeCount?: number

  // Only in the post's details
  /** HTML markup. */
  content?: string
  /** Contains the carrier's name: use `stripCarrierName` before showing it. */
  ipRegion?: string
  /** The signed-in user follows the author. */
  isFollow?: boolean
}
