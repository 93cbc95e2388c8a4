/*
 * Checks which of a listing's prices is shown, and in which currency, in the app and in the eBay
 * zone.
 */
import { expect, test } from 'vitest'
import { ebayPrice, listedPrice } from './listedPrice'

// From status 2 on, `finalPrice` replaces `rmbPrice` and the extra dollars disappear. A final
// price of 0 counts as none, so the dollars become the amount.
test.each([
  [{ orderStatus: 0, rmbPrice: 100 }, { sign: '￥', amount: 100 }],
  [{ orderStatus: 0, rmbPrice: 100, eBayRmbPrice: 15 }, { sign: '￥', amount: 100, dollars: 15 }],
  [{ orderStatus: 0, rmbPrice: 0, eBayRmbPrice: 12.5 }, { sign: '$', amount: 12.5 }],
  [{ orderStatus: 3, rmbPrice: 100, finalPrice: 80, eBayRmbPrice: 15 }, { sign: '￥', amount: 80 }],
  [{ orderStatus: 3, rmbPrice: 100, finalPrice: 0, eBayRmbPrice: 15 }, { sign: '$', amount: 15 }],
  [{}, { sign: '￥' }],
])('%j costs %j', (listing, price) => expect(listedPrice(listing)).toEqual(price))

// 999.5 dollars at 7.2 come to 7196.4 yuan. Without a rate the yuan are left out, and without
// dollars the app's price is used.
test.each([
  [{ rmbPrice: 100, eBayRmbPrice: 999.5, usdRate: 7.2 }, { sign: '$', amount: 999.5, yuan: 7196.4 }],
  [{ rmbPrice: 100, eBayRmbPrice: 999.5, usdRate: null }, { sign: '$', amount: 999.5 }],
  [{ rmbPrice: 725, eBayRmbPrice: 0, usdRate: 7.2 }, { sign: '￥', amount: 725 }],
])('%j costs %j in the eBay zone', (listing, price) => expect(ebayPrice(listing, listing.usdRate)).toEqual(price))
