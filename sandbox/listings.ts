import type { CabinetCard } from '@/serve/cabinet'
import type { OfferListing, OfferSearchBody } from '@/serve/order'
import { now, timeText } from './answer'
import { cards } from './cabinets'
import { fits, hasWords } from './cards'
import { isFavourite } from './favourites'

// The cards that take offers, as lists and pages get them.

export function describeListing(card: CabinetCard, viewer: number): OfferListing {
  const { offerId = 0, cabinetId, userId, title, imgs, extImgs, rmbPrice, status, wareCabinetId, jsonData, onLineDay = 30 } = card
  return {
    offerId,
    cabinetId,
    itemOwnerId: userId,
    title,
    imgs,
    extImgs,
    rmbPrice,
    offerType: offerId % 3 ? 0 : 2,
    orderStatus: 0,
    isDeleted: Number(status !== 1),
    bidCnt: offerId % 5,
    listFlag: 1,
    onLineDay,
    expirationAt: timeText(now() + onLineDay * 86_400_000),
    isFavorite: isFavourite(viewer, cabinetId),
    wareHousingId: wareCabinetId,
    jsonData: JSON.stringify(jsonData ?? {}),
  }
}

const measures = {
  bid_cnt: ({ bidCnt = 0 }: OfferListing) => bidCnt,
  expiration_at: ({ expirationAt = '' }: OfferListing) => Date.parse(expirationAt),
  create_at: ({ offerId }: OfferListing) => offerId,
  rmb_price: ({ rmbPrice = 0 }: OfferListing) => rmbPrice,
}

export function findListings({ orderStatus = '', itemOwnerId, keyword, sportId, ...search }: Partial<OfferSearchBody>, viewer: number): OfferListing[] {
  const { priceMin = 0, priceMax = Infinity, sign, rc, isGrade, sortType, ascSort } = search
  const isWanted = ({ type, status, offerId, userId, title = '', rmbPrice = 0, ...card }: CabinetCard) =>
    type === 7 &&
    status === 1 &&
    offerId !== undefined &&
    (!itemOwnerId || userId === itemOwnerId) &&
    (!keyword?.length || keyword.some((words) => hasWords(title, words))) &&
    (!sportId || sportId.split(',').includes(String(card.sportId))) &&
    rmbPrice >= priceMin &&
    rmbPrice <= priceMax &&
    fits(sign, Boolean(card.auto)) &&
    fits(rc, Boolean(card.rc)) &&
    fits(isGrade, Boolean(card.grade))
  if (!orderStatus.split(',').includes('0')) return []
  const found = [...cards.values()].filter(isWanted).map((card) => describeListing(card, viewer))
  const measure = sortType && measures[sortType]
  return measure ? found.toSorted((a, b) => (measure(a) - measure(b)) * (ascSort === 'asc' ? 1 : -1)) : found
}
