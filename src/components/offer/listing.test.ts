/*
 * Checks the way from the listing form to the request: typed texts are checked for faults, get a
 * yuan price where only dollars were typed, and become whole fen and cents. The settings start
 * from defaults, so a test names just the fields it is about.
 */
import { expect, test } from 'vitest'
import { createListingSettings, findListingFault, listingBody, withYuanPrice } from './listing'

test('a listing is sent in fen and cents, with the limits that were set', () => {
  // In floating point 19.99 * 100 is slightly below 1999, so this price shows whether the
  // conversion to fen is exact.
  const priced = createListingSettings({ rmbPrice: '19.99' })
  const fixed = { cabinetId: 5, offerType: 2, onLineDay: 30, onLineToEbayShop: 1, rmbPriceFen: 1999 }
  expect(listingBody(priced, 5)).toEqual(fixed)
  expect(listingBody({ ...priced, offerType: 0, instantRmbPrice: '8.2' }, 5)).toEqual({ ...fixed, offerType: 0, instantRmbPriceFen: 820 })
  // The two zeros differ: refusing below 0 is a valid limit and is sent, while accepting from 0
  // would take any offer and is dropped.
  expect(listingBody({ ...priced, offerType: 0, refuseRmbPrice: '0', instantRmbPrice: '0' }, 5)).toEqual({
    ...fixed,
    offerType: 0,
    refuseRmbPriceFen: 0,
  })
  const dollars = createListingSettings({ ebayRmbPrice: '50', rmbPriceTmp: 360, ebayOfferType: 0, ebayRefuseRmbPrice: '30.5' })
  // The third argument overrides the shop in the settings. With `rmbPrice` empty, the yuan come
  // from `rmbPriceTmp`: 360 becomes 36000 fen.
  expect(listingBody(dollars, 5, 2)).toMatchObject({
    onLineToEbayShop: 2,
    rmbPriceFen: 36000,
    ebayRmbPriceFen: 5000,
    ebayRefuseRmbPriceFen: 3050,
  })
})

// The limits must leave room between them and stay within the price: 80 and 80 clash, and 120 is
// above 100. An empty limit is not compared.
test.each([
  ['80', '80', '接报价信息填写不对'],
  ['100', '20', '接报价信息填写不对'],
  ['', '120', '接报价信息填写不对'],
  ['80', '95', undefined],
  ['80', '', undefined],
])('at 100 yuan, refusing below %s and accepting above %s: %s', (refuseRmbPrice, instantRmbPrice, text) => {
  const settings = createListingSettings({ offerType: 0, rmbPrice: '100', refuseRmbPrice, instantRmbPrice })
  expect(findListingFault(settings, 1)?.text).toBe(text)
})

test('a price of 0 is refused', () => {
  expect(findListingFault(createListingSettings({ rmbPrice: '0' }), 1)?.text).toBe('一口价金额必须大于0')
  // For shop 2 the yuan price of 5 isn't checked; the empty eBay price is at fault, hence the
  // prefix.
  expect(findListingFault(createListingSettings({ rmbPrice: '5' }), 2)?.text).toBe('eBay一口价金额必须大于0')
})

test('a card listed only on eBay gets its yuan price from the dollars, not from earlier input', () => {
  const settings = createListingSettings({ rmbPrice: '100', instantRmbPrice: '90', ebayRmbPrice: '50' })
  // 50 dollars at 7.2 are 360 yuan. The old accept limit of 90 has to go as well, since it
  // belonged to the replaced price.
  expect(withYuanPrice(settings, 2, 7.2)).toMatchObject({ rmbPrice: '', instantRmbPrice: '', rmbPriceTmp: 360 })
})
