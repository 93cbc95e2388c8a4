import { expect, test } from 'vitest'
import type { AuctionDetail } from '@/serve/auction'
import { houseDollars, houseLink } from './house'

test.each([
  [
    'the newest that somebody said of this price',
    725,
    [
      { price: 725, usdPrice: 101 },
      { price: 725, usdPrice: 100 },
    ],
    101,
  ],
  ['what the list said, where nobody else does', 725, [{ price: 725, usdPrice: 0 }, undefined, { price: '725', usdPrice: '100' }], 100],
  ['converted once the price has moved on', 800, [{ price: 800 }, { price: 725, usdPrice: 100 }], 110.34],
  ['converted where a list said no number', 725, [{ price: 725, usdPrice: 'soon' }], 100],
])('dollars are %s', (_, price, known, dollars) => {
  expect(houseDollars({ price, usdRate: '7.25' }, known)).toBe(dollars)
})

const now = 1_800_000_000
const auction = { auctionStart: now - 60, auctionEnd: now + 60, orderStatus: 0, ebayItemUrl: 'https://house.example/5' } as AuctionDetail

test.each([
  ['leads to the house while it runs', {}, {}, ['查看链接', true]],
  ['waits for an announced one', {}, { announced: true }, ['查看链接', false]],
  ['waits for its start, whatever the list knew', { auctionStart: now + 5 }, {}, ['查看链接', false]],
  ['ends with it', {}, { isOver: true }, ['已结束', false]],
  ['is missing where the card has gone its way', { orderStatus: 3 }, {}, []],
  ['is missing without an address', { ebayItemUrl: '' }, {}, []],
])('the link %s', (_, fields, { isOver = false, announced = false }: { isOver?: boolean; announced?: boolean }, expected) => {
  const link = houseLink({ ...auction, ...fields }, { isOver, announced }, now * 1000)
  expect(link ? [link.label, link.isOpen] : []).toEqual(expected)
})
