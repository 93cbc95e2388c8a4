/*
 * Translates the search text, filter choices and sort of a tab into the body of its request. Empty
 * text is left out instead of being sent. The card searches leave the translation of choices to a
 * helper for each kind of request, and spread its result and the sort last, so these win over a
 * fixed field of the same name.
 */
import type { CardChoices } from '@/components/search/choices'
import { auctionFields, cabinetFields, offerFields } from '@/components/search/searchFields'
import type { AuctionSearchBody } from '@/serve/auction'
import type { CabinetSearchBody } from '@/serve/cabinet'
import type { OfferSearchBody } from '@/serve/order'
import { AuctionPhase } from '@/serve/records/auction'
import { CardAccess, freeCards } from '@/serve/records/cabinet'
import { OfferPhase } from '@/serve/records/quotation'
import type { ShopSearchBody } from '@/serve/shop'
import { tabIndexOf, type Sorts } from './searchTabs'
import type { ShopChoices } from './shopFilter'

// The requests of the tabs, without their page numbers.

interface SearchCriteria<Choices, Sort> {
  /** The text in the search box; may be empty. */
  text: string
  choices: Choices
  sort: Sort
}

/** Further limits of an auction search: ids of the platform's warehouses, and of the brokers hidden by the user. */
interface AuctionLimits {
  warehouses: readonly number[]
  /**
   * Sent unchanged as one string; when empty, the field is omitted.
   */
  hiddenBrokers: string
}

export type AuctionSearch = Omit<AuctionSearchBody, 'page' | 'pageSize' | 'timestamp'>

export function auctionSearch(
  kind: 'running' | 'sold',
  { text, choices, sort }: SearchCriteria<CardChoices, Sorts['running']>,
  { warehouses, hiddenBrokers }: AuctionLimits,
): AuctionSearch {
  // `fromType` is the tab's index in `searchTabs`, 0 for running and 1 for sold, so reordering
  // that list would change the request. Spreading the "" that an empty text yields adds no field.
  return {
    ...(text && { keyword: text }),
    orderStatus: kind === 'running' ? AuctionPhase.running : AuctionPhase.sold,
    fromPage: 'search',
    fromType: tabIndexOf(kind),
    ...(hiddenBrokers && { blackAgentIds: hiddenBrokers }),
    ...auctionFields(choices, warehouses),
    ...sort,
  }
}

/** Finds cards that can be exchanged but not bought. */
export function exchangeSearch({
  text,
  choices,
  sort,
}: SearchCriteria<CardChoices, Sorts['exchange']>): Omit<CabinetSearchBody, 'page' | 'pageSize'> {
  return { ...(text && { keyword: text }), ...freeCards, switchSt: String(CardAccess.exchange), ...cabinetFields(choices), ...sort }
}

export function offerSearch({
  text,
  choices,
  sort,
}: SearchCriteria<CardChoices, Sorts['offers']>): Omit<OfferSearchBody, 'page' | 'pageSize'> {
  return { ...(text && { keyword: [text] }), orderStatus: OfferPhase.open, fromPage: 'search', ...offerFields(choices), ...sort }
}

export function shopSearch({
  text,
  choices,
}: Pick<SearchCriteria<ShopChoices, never>, 'text' | 'choices'>): Omit<ShopSearchBody, 'pageNumber' | 'pageSize'> {
  // `place` keeps the province, city, region and address, which are sent under their own names.
  const { projects, services, time, ...place } = choices
  // Each value is text, so one truthiness test below removes whatever is unset: an empty list
  // joins to "", and an empty time stays "". A time of "09:30" becomes "09:30:00" in both fields.
  const fields = {
    keyword: text,
    ...place,
    shopProject: projects.join(','),
    shopService: services.join(','),
    shopOpenTime: time && `${time}:00`,
    shopCloseTime: time && `${time}:00`,
  }
  // The constants follow the filtered fields, so they are sent even when nothing is chosen.
  return {
    ...Object.fromEntries(Object.entries(fields).filter(([, value]) => value)),
    shopOpenTimeText: '营业时间',
    shopCloseTimeText: '营业时间',
    hideLoading: true,
  }
}
