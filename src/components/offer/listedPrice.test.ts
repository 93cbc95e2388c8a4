import { expect, test } from 'vitest'
import { listedPrice } from './listedPrice'

test.each([
  [{ orderStatus: 0, rmbPrice: 100 }, { sign: '￥', amount: 100 }],
  [{ orderStatus: 0, rmbPrice: 100, eBayRmbPrice: 15 }, { sign: '￥', amount: 100, dollars: 15 }],
  [{ orderStatus: 0, rmbPrice: 0, eBayRmbPrice: 12.5 }, { sign: '$', amount: 12.5 }],
  [{ orderStatus: 3, rmbPrice: 100, finalPrice: 80, eBayRmbPrice: 15 }, { sign: '￥', amount: 80 }],
  [{ orderStatus: 3, rmbPrice: 100, finalPrice: 0, eBayRmbPrice: 15 }, { sign: '$', amount: 15 }],
  [{}, { sign: '￥' }],
])('%j costs %j', (listing, price) => expect(listedPrice(listing)).toEqual(price))
