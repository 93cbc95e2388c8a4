/*
 * Checks the pure helpers of the photo search: the crop address, the order of trades and the
 * feedback text.
 */
import { expect, test } from 'vitest'
import { cropAddress } from './cropAddress'
import { describeComplaint, sortTrades } from './photoTrades'

test.each([
  [[0.25, 0.25, 0.75, 0.75], { width: 1000, height: 1600 }, 'x_250,y_400,w_500,h_800'],
  [[0.25, 0.5, 0.75, 1], { width: 800, height: 600 }, 'x_200,y_300,w_400,h_300'],
  [[0.1, 0.2, 0.95, 0.999], { width: 901, height: 1299 }, 'x_91,y_260,w_766,h_1038'],
] as const)('crops a photo to %j', (box, size, place) => {
  expect(cropAddress('https://oss/a.jpg', [...box], size)).toBe(`https://oss/a.jpg?x-oss-process=image/crop,${place}`)
})

test('sorts by date and by numeric price, whatever fields hold them', () => {
  const trades = [
    { id: 'a', price: '100.00', soldDate: '2026-01-02' },
    { id: 'b', price: 99, sold_date: '2026-11-01 08:00:00' },
    { id: 'c', price: 1000, sold_date: '2025-12-31' },
  ]
  // Called without an argument, it passes no sort, and the given order stays.
  const ids = (...sort: Parameters<typeof sortTrades>[1][]) =>
    sortTrades(trades, sort[0])
      .map(({ id }) => id)
      .join('')
  // As texts, "100.00" would come before "99"; as numbers, the rising order is 99, 100, 1000.
  expect([ids(), ids({ key: 'price', up: false }), ids({ key: 'price', up: true }), ids({ key: 'sold_date', up: false })]).toEqual([
    'abc',
    'cab',
    'bac',
    'bac',
  ])
})

test('feedback without a text starts with a comma', () => {
  expect([describeComplaint(' ', ['裁剪问题', '搜索时间太长']), describeComplaint(' 不准 ', []), describeComplaint('', [])]).toEqual([
    ',裁剪问题,搜索时间太长',
    '不准',
    '',
  ])
})
