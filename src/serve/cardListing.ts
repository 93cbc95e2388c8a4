import { del, get, post, put, type Current } from './operation'

/** The user's own cards, offered in exchange for cards of the catalogue. */
export interface ExchangeListingBody {
  /** `cabinetId` of the offered cards, comma-separated. */
  sellCardIds: string
  /** `id` of the wanted catalogue cards, comma-separated. */
  wantCardIds: string
  /** 1 to 5. */
  sportId: number
  comment: string
  /** Deposit in yuan. */
  margin: number
  shippingMethods: '邮寄' | '自提'
  /** `shippingMethods` as a code: 0 by mail, 1 in person. */
  diliveryType: number
  /** Cover picture: the picture of the first offered card. */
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
  /** 0 by mail, 1 in person. */
  diliveryType?: number
  sportId?: number
}

export interface OfferedCard {
  cabinetId: number
  img?: string
  title?: string
  /** Grading company. */
  psa?: string
  /** The grade, despite the name. */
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
  /** Cover picture. */
  img?: string
  comment?: string
}

/** Lists the user's manually entered cards. */
export interface CardAuditQuery {
  /** 0 under review, 1 accepted, 2 rejected. */
  status: number
  pageNumber: number
  pageSize: number
}

/** A manually entered card. */
export interface AuditedCard {
  id: number
  img?: string
  title?: string
  /** Grading company. */
  psa?: string
  /** The grade, despite the name. */
  psaCompany?: string
}

/** The exchange market. The request client shows its messages even after a success. */
export const cardListingApi = {
  addCardListing: post<ExchangeListingBody, { listingId: number }>('/pay/v1/cardListing'),
  updateCardListing: put<Current<ExchangeListingBody & { listingId: number }>, { listingId?: number }>('/pay/v1/cardListing'),
  getCardListingList: post<ExchangeListingQuery, { list?: ExchangeListingRow[] | null }>('/pay/v1/cardListingList'),
  findCardListing: get<{ listingId: number }, ExchangeListing>('/pay/v1/findCardListing'),
  takeDownCardListing: del<{ listingId: number }>('/pay/v1/cardListingTakeDown'),
  deleteCardListing: del<{ listingId: number }>('/pay/v1/cardListing'),
  /** Same path as `manualEntryCard` of `cabinetApi`: the backend returns a list when `pageNumber` is present. */
  getCardAuditList: post<CardAuditQuery, { list?: AuditedCard[] | null }>('/api/v2/cabinet/audit'),
}
