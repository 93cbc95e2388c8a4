import { expect, test } from 'vitest'
import { createListingSettings, listingBody } from './listing'

test('a listing goes out in whole cents, with the limits that were set', () => {
  const priced = createListingSettings({ rmbPrice: '19.99' })
  const fixed = { cabinetId: 5, offerType: 2, onLineDay: 30, onLineToEbayShop: 1, rmbPriceFen: 1999 }
  expect(listingBody(priced, 5)).toEqual(fixed)
  expect(listingBody({ ...priced, offerType: 0, instantRmbPrice: '8.2' }, 5)).toEqual({ ...fixed, offerType: 0, instantRmbPriceFen: 820 })
  expect(listingBody({ ...priced, offerType: 0, refuseRmbPrice: '0', instantRmbPrice: '0' }, 5)).toEqual({ ...fixed, offerType: 0, refuseRmbPriceFen: 0 })
  const dollars = createListingSettings({ ebayRmbPrice: '50', rmbPriceTmp: 360, ebayOfferType: 0, ebayRefuseRmbPrice: '30.5' })
  expect(listingBody(dollars, 5, 2)).toMatchObject({ onLineToEbayShop: 2, rmbPriceFen: 36000, ebayRmbPriceFen: 5000, ebayRefuseRmbPriceFen: 3050 })
})
