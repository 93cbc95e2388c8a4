import { ListedOn, OfferType, type OfferListing, type QuoteListingBody } from '@/serve/records/quotation'
import { centsToYuan, dollarsToYuan, toFen } from '@/utils/money'
import { findPriceFaults, priceFaultText, type PriceField } from './prices'

/** The listing form's values. Amounts are typed text: yuan, or dollars for eBay. */
export interface QuoteListingSettings {
  cabinetId: number | ''
  /** Cabinet ids of cards from the transfer warehouse; returned with the form. */
  ids?: number[]
  /** The card can't be listed on eBay. */
  noEbay?: boolean
  offerType: OfferType
  onLineDay: 15 | 30
  /** A `ListedOn`. */
  onLineToEbayShop: number
  rmbPrice: string
  refuseRmbPrice: string
  instantRmbPrice: string
  /** The eBay price in yuan, for cards without a price in the app. */
  rmbPriceTmp?: number | string
  ebayOfferType: OfferType
  ebayRmbPrice: string
  ebayRefuseRmbPrice: string
  ebayInstantRmbPrice: string
}

export const createListingSettings = (settings: Partial<QuoteListingSettings> = {}): QuoteListingSettings => ({
  cabinetId: '',
  offerType: OfferType.fixed,
  onLineDay: 30,
  onLineToEbayShop: ListedOn.app,
  rmbPrice: '',
  refuseRmbPrice: '',
  instantRmbPrice: '',
  ebayOfferType: OfferType.fixed,
  ebayRmbPrice: '',
  ebayRefuseRmbPrice: '',
  ebayInstantRmbPrice: '',
  ...settings,
})

/** An accept limit of 0 would take every offer; a refuse limit of 0 refuses none. */
const limits = (refuse: string, accept: string) => ({
  refuse: refuse === '' ? undefined : toFen(refuse),
  accept: Number(accept) > 0 ? toFen(accept) : undefined,
})

export function listingBody(settings: QuoteListingSettings, cabinetId: number, shop = settings.onLineToEbayShop): QuoteListingBody {
  const { offerType, ebayOfferType, onLineDay } = settings
  const own = limits(settings.refuseRmbPrice, settings.instantRmbPrice)
  const ebay = limits(settings.ebayRefuseRmbPrice, settings.ebayInstantRmbPrice)
  const isOnEbay = shop !== ListedOn.app
  return {
    cabinetId,
    offerType,
    onLineDay,
    onLineToEbayShop: shop,
    rmbPriceFen: toFen(settings.rmbPrice || settings.rmbPriceTmp || 0),
    ...(offerType === OfferType.open && own.refuse !== undefined && { refuseRmbPriceFen: own.refuse }),
    ...(offerType === OfferType.open && own.accept !== undefined && { instantRmbPriceFen: own.accept }),
    ...(isOnEbay && { ebayOfferType, ebayRmbPriceFen: toFen(settings.ebayRmbPrice) }),
    ...(isOnEbay && ebayOfferType === OfferType.open && ebay.refuse !== undefined && { ebayRefuseRmbPriceFen: ebay.refuse }),
    ...(isOnEbay && ebayOfferType === OfferType.open && ebay.accept !== undefined && { ebayInstantRmbPriceFen: ebay.accept }),
  }
}

const amounts = ['rmbPrice', 'refuseRmbPrice', 'instantRmbPrice', 'ebayRmbPrice', 'ebayRefuseRmbPrice', 'ebayInstantRmbPrice'] as const

/** Reads the form's values from settings or from an existing listing, whose amounts are numbers. */
export function readListingSettings(given: Partial<QuoteListingSettings> | OfferListing = {}): QuoteListingSettings {
  const settings = createListingSettings(given as Partial<QuoteListingSettings>)
  const known = given as Record<string, number | string | null | undefined>
  for (const name of amounts) settings[name] = String(known[name] ?? centsToYuan(known[`${name}Fen`] ?? ''))
  return settings
}

export interface ListingFault {
  text: string
  own: PriceField[]
  ebay: PriceField[]
}

/** Returns the first error of the form, with the invalid fields. `shop`: a `ListedOn`. */
export function findListingFault(settings: QuoteListingSettings, shop: number): ListingFault | undefined {
  const { ebayOfferType, ebayRmbPrice, ebayRefuseRmbPrice, ebayInstantRmbPrice } = settings
  const ebaySide = {
    offerType: ebayOfferType,
    rmbPrice: ebayRmbPrice,
    refuseRmbPrice: ebayRefuseRmbPrice,
    instantRmbPrice: ebayInstantRmbPrice,
  }
  const own = shop === ListedOn.ebay ? [] : findPriceFaults(settings)
  const ebay = shop !== ListedOn.app ? findPriceFaults(ebaySide) : []
  if (own.length > 0) return { own, ebay, text: priceFaultText(own) }
  return ebay.length > 0 ? { own, ebay, text: `eBay${priceFaultText(ebay)}` } : undefined
}

/** For a card listed only on eBay, replaces typed yuan prices by the eBay price at `rate` yuan per dollar. */
export const withYuanPrice = (settings: QuoteListingSettings, shop: number, rate: number): QuoteListingSettings =>
  shop === ListedOn.ebay
    ? { ...settings, rmbPrice: '', refuseRmbPrice: '', instantRmbPrice: '', rmbPriceTmp: dollarsToYuan(settings.ebayRmbPrice, rate) }
    : { ...settings }
