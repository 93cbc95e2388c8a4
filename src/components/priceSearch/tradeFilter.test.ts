/*
 * Checks how filter criteria for sold cards are split between request fields and search words, and
 * which chips describe them.
 */
import { expect, test } from 'vitest'
import { chipsOf, createTradeFilter, fieldsOf, filterWords, type TradeCriteria } from './tradeFilter'

const wish = (wishes: Partial<TradeCriteria>): TradeCriteria => ({ ...createTradeFilter().draft, ...wishes })
/**
 * In seconds. 04:00 UTC is noon at UTC+8, so subtracting 12 hours gives the start of 31 January
 * there.
 */
const noon = Date.UTC(2026, 0, 31, 4) / 1000

test.each<[Partial<TradeCriteria>, 0 | 1, object, string]>([
  [{ lowest: '100', highest: '200' }, 0, { priceZone: [14, 28] }, '￥100 -￥200'],
  [{ lowest: '100', highest: '200' }, 1, { priceZone: [100, 200] }, '￥100 -￥200'],
  [{ lowest: '725' }, 0, { priceZone: [100, -1] }, '高于￥725'],
  [{ highest: '99.5' }, 1, { priceZone: [0, 99.5] }, '低于￥99.5'],
  [{ deal: 2 }, 0, { bidsType: 2 }, '竞价'],
  [{ platform: 'eBay' }, 1, { platform: 'eBay' }, 'eBay'],
  [{ from: '2026-01-31' }, 0, { dateZone: [noon - 12 * 3600, -1] }, '2026-01-31以后'],
  // The last day is included.
  [{ to: '2026-01-31' }, 0, { dateZone: [0, noon + 12 * 3600 - 1] }, '2026-01-31以前'],
  [{ year: '1999' }, 0, {}, '1999'],
])('%j in market %d requests %j', (wishes, market, fields, chip) => {
  // The rate of 7.25 counts only in market 0: 100 / 7.25 = 13.79 becomes 14, and 200 / 7.25 =
  // 27.59 becomes 28. An open upper limit is -1, an open lower one 0.
  expect(fieldsOf(wish(wishes), market, 7.25)).toEqual(fields)
  expect(chipsOf(wish(wishes)).map(({ name }) => name)).toEqual([chip])
})

test('criteria without a request field become search words, in a fixed order', () => {
  expect(filterWords(wish({ brand: 'Topps', signed: true, rookie: true, year: '2020' }))).toBe(' 新秀 签字 2020 Topps')
  expect(filterWords(wish({}))).toBe('')
})
