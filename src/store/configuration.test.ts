/*
 * Passes raw settings through `readConfiguration` to check conversions and fallbacks, then runs
 * its built-in fee list through `findFeeTier` and `computeFee`, which depend on the format of its
 * tiers.
 */
import { expect, test } from 'vitest'
import { computeFee, findFeeTier, type FeeTier } from '@/utils/money'
import { readConfiguration } from './configuration'

// The text "0" is truthy, so it counts as a given number: `quoteTsFeeTip` becomes 0, but
// `exchangeRate` must be positive and falls back to 7.25.
test.each([
  [{ showRedPack: false }, { showRedPack: true }],
  [{ showRedPack: 'false' }, { showRedPack: false }],
  [{ canGetRedPackAgain: 'true' }, { canGetRedPackAgain: true }],
  [{ readAIPriceCountDaily: '0', aiHidePrice: '800' }, { aiLimit: { readAIPriceCountDaily: 0, hidePriceLimit: 800 } }],
  [
    { exchangeRate: '0', auctionPageSize: '-1', quoteTsFeeTip: '0' },
    { exchangeRate: 7.25, auctionPageSize: 10, quoteTsFeeTip: 0 },
  ],
  [
    { exchangeRate: 'soon', offerExpired: '48' },
    { exchangeRate: 7.25, offerExpired: 48 },
  ],
  [{ swiperInterval: '5000' }, { swiperInterval: '5000' }],
  [{ auctionGuide: '{"img":"a.png","steps":[]}' }, { auctionGuide: { img: 'a.png', steps: [] } }],
  [
    { auctionGuide: '{oops', showQuotationIds: '7,8' },
    { auctionGuide: readConfiguration({}).auctionGuide, isShowQuotation: '7,8' },
  ],
])('%j gives %j', (config, fields) => {
  expect(readConfiguration(config)).toMatchObject(fields)
})

test('the built-in fees cover every price without a gap', () => {
  const tiers = JSON.parse(readConfiguration({}).quoteEbayFeeTipNew) as FeeTier[]
  // A boundary belongs to the tier that starts there: 50 gives 18% without the 3 yuan.
  const prices = [0, 50, 250, 3000, 4000, 6000, 8000, 90000]
  expect(prices.map((price) => findFeeTier(price, tiers))).toEqual(['18% + 3 元', '18%', '17%', '15%', '13%', '12%', '10%', '10%'])
  // 18% of 40 dollars is 7.2; the fixed 3 yuan are converted at 7.25 per dollar.
  expect(computeFee(40, tiers, 7.25)).toBeCloseTo(7.2 + 3 / 7.25, 12)
})
