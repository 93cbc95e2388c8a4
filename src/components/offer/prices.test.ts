/*
 * Checks the price rules for listings: which amount and currency to show, what a buyer pays, what
 * a seller keeps after fees, and which typed limits are invalid. Owners and buyers can see the
 * same listing differently, so several tests ask for both views.
 */
import { expect, test } from 'vitest'
import type { OfferListing } from '@/serve/order'
import { buyPrice, ebayPrice, findPriceFaults, listedPrice, offerPrice, splitEbayFee, splitFee } from './prices'

// Covers unsold and sold listings: a sale shows its final price without the extra dollars, but
// falls back to dollars when that price is 0.
test.each([
  [
    { orderStatus: 0, rmbPrice: 100 },
    { sign: '￥', amount: 100 },
  ],
  [
    { orderStatus: 0, rmbPrice: 100, eBayRmbPrice: 15 },
    { sign: '￥', amount: 100, dollars: 15 },
  ],
  [
    { orderStatus: 0, rmbPrice: 0, eBayRmbPrice: 12.5 },
    { sign: '$', amount: 12.5 },
  ],
  [
    { orderStatus: 3, rmbPrice: 100, finalPrice: 80, eBayRmbPrice: 15 },
    { sign: '￥', amount: 80 },
  ],
  [
    { orderStatus: 3, rmbPrice: 100, finalPrice: 0, eBayRmbPrice: 15 },
    { sign: '$', amount: 15 },
  ],
  [{}, { sign: '￥' }],
])('%j costs %j', (listing, price) => expect(listedPrice(listing)).toEqual(price))

// Dollars lead here, with their value in yuan beside them if a rate is known; a dollar price of 0
// leaves the yuan price in front.
test.each([
  [
    { rmbPrice: 100, eBayRmbPrice: 999.5, usdRate: 7.2 },
    { sign: '$', amount: 999.5, yuan: 7196.4 },
  ],
  [
    { rmbPrice: 100, eBayRmbPrice: 999.5, usdRate: null },
    { sign: '$', amount: 999.5 },
  ],
  [
    { rmbPrice: 725, eBayRmbPrice: 0, usdRate: 7.2 },
    { sign: '￥', amount: 725 },
  ],
])('%j costs %j in the eBay zone', (listing, price) => expect(ebayPrice(listing, listing.usdRate)).toEqual(price))

const listing = (prices: Partial<OfferListing>) => ({ offerId: 1, ...prices }) as OfferListing

test('a card with only a dollar price is bought in yuan, rounded to the fen', () => {
  const abroad = listing({ ebayRmbPrice: 1.15 })
  // 1.15 * 7.1 is 8.165 yuan, which rounds up to 8.17.
  expect(offerPrice(abroad, false, 7.1)).toEqual({ sign: '￥', amount: 8.17 })
  // The owner sees the dollars as they were set, and so does a buyer while the rate is 0.
  expect([offerPrice(abroad, true, 7.1), offerPrice(abroad, false, 0)]).toEqual([
    { sign: '$', amount: 1.15 },
    { sign: '$', amount: 1.15 },
  ])
  // Unlike the price to show, the price to buy is undefined without a rate, because the dollars
  // can't be turned into an amount in yuan.
  expect([buyPrice(abroad, false, 7.1), buyPrice(abroad, true, 7.1), buyPrice(abroad, false, 0)]).toEqual([8.17, 1.15, undefined])
  const both = listing({ rmbPrice: 100, ebayRmbPrice: 15 })
  // With both prices set, only the owner also sees the dollars.
  expect([offerPrice(both, true, 7.2), offerPrice(both, false, 7.2)]).toEqual([
    { sign: '￥', amount: 100, dollars: 15 },
    { sign: '￥', amount: 100 },
  ])
  expect(buyPrice(both, false, 7.2)).toBe(100)
})

test('the fee and what remains for the seller', () => {
  expect(splitFee('150.5', 2)).toEqual({ fee: 3.01, rest: 147.49 })
  // 18% of 40 is 7.2 dollars, and 3.6 yuan at 7.2 are another 0.5, so the fee is 7.7.
  expect(splitEbayFee('40', [{ '0-50 USD': '18% + 3.6 元' }], 7.2)).toEqual({ tier: '18% + 3.6 元', fee: 7.7, rest: 32.3 })
})

// Equal limits make both fields invalid, while a limit above the price affects only its own field.
test.each([
  ['150', '', '', []],
  ['150', '100', '100', ['refuseRmbPrice', 'instantRmbPrice']],
  ['150', '', '200', ['instantRmbPrice']],
  // Compared as texts, "90" would be greater than "100".
  ['1000', '90', '100', []],
  ['150', '-1', '', ['refuseRmbPrice']],
  ['150', '', 'x', ['instantRmbPrice']],
  ['0', '', '', ['rmbPrice']],
])('price %s, refused below "%s", accepted above "%s": invalid fields are %j', (rmbPrice, refuseRmbPrice, instantRmbPrice, faults) => {
  // Both lists are sorted because the order of the faults doesn't matter here.
  expect(findPriceFaults({ rmbPrice, refuseRmbPrice, instantRmbPrice, offerType: 0 }).sort()).toEqual(faults.sort())
  // At a fixed price the limits are ignored, however wrong they are. The row with price 0 is left
  // out, as its fault is the price itself.
  if (rmbPrice !== '0') expect(findPriceFaults({ rmbPrice, refuseRmbPrice, instantRmbPrice, offerType: 2 })).toEqual([])
})
