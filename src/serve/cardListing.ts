import { del, get, post, put, type Current } from './operation'

/** Own cards offered in exchange for cards of the catalogue. */
export interface ExchangeListingBody {
  /** `cabinetId` of the offered cards, joined by commas. */
  sellCardIds: string
  /** `id` of the wanted catalogue cards, joined by commas. */
  wantCardIds: string
  /** 1 to 5. */
  sportId: number
  comment: string
  /** Deposit in yuan. */
  margin: number
  shippingMethods: '邮寄' | '自提'
  /** The same as a code: 0 by mail, 1 picked up. */
  diliveryType: number
  /** The cover: the picture of the first offered card. */
  img: string
}

export interface ExchangeListing {
  listingId: number
  /** The owner. */
  userId: number
  sellCardInfo?: OfferedCard[] | null
  wantCardInfo?: WantedCard[] | null
  comment?: string
  /** Deposit in yuan. */
  margin?: number
  /** 0 by mail, 1 picked up. */
  diliveryType?: number
  sportId?: number
}

export interface OfferedCard {
  cabinetId: number
  img?: string
  title?: string
  /** Grading company. */
  psa?: string
  /** Grade. */
  psaCompany?: string
}

export interface WantedCard {
  id: number
  img?: string
  title?: string
}

export interface ExchangeListingQuery {
  page: number
  pageSize: number
  /** 1 published, 2 and 3 taken down. */
  status: number[]
}

export interface ExchangeListingRow {
  listingId: number
  /** The cover. */
  img?: string
  comment?: string
}

/** Cards that were entered by hand. */
export interface CardAuditQuery {
  /** 0 under review, 1 accepted, 2 refused. */
  status: number
  pageNumber: number
  pageSize: number
}

/** A card that was entered by hand. */
export interface AuditedCard {
  id: number
  img?: string
  title?: string
  /** Grading company. */
  psa?: string
  /** Grade. */
  psaCompany?: string
}

/** The exchange market. What its service says is shown after a success too. */
export const cardListingApi = {
  addCardListing: post<ExchangeListingBody, { listingId: number }>('/pay/v1/cardListing'),
  updateCardListing: put<Current<ExchangeListingBody & { listingId: number }>, { listingId?: number }>('/pay/v1/cardListing'),
  getCardListingList: post<ExchangeListingQuery, { list?: ExchangeListingRow[] | null }>('/pay/v1/cardListingList'),
  findCardListing: get<{ listingId: number }, ExchangeListing>('/pay/v1/findCardListing'),
  takeDownCardListing: del<{ listingId: number }>('/pay/v1/cardListingTakeDown'),
  deleteCardListing: del<{ listingId: number }>('/pay/v1/cardListing'),
  /** The same address as `manualEntryCard`; `pageNumber` makes it a list. */
  getCardAuditList: post<CardAuditQuery, { list?: AuditedCard[] | null }>('/api/v2/cabinet/audit'),
}
