/*
 * Checks which dollar price an auction gets, known or converted, and which label and state its
 * link gets. Each link case changes at most one thing about a shared running auction, so that this
 * change alone explains the result.
 */
import { expect, test } from 'vitest'
import type { AuctionDetail } from '@/serve/auction'
import { houseDollars, houseLink } from './house'

// At 7.25 yuan per dollar, 725 yuan convert to 100 dollars and 800 to 110.34. The first case
// expects 101, which shows that a known price wins over the conversion and the first match over
// later ones.
test.each([
  [
    'taken from the first source with the same price in yuan',
    725,
    [
      { price: 725, usdPrice: 101 },
      { price: 725, usdPrice: 100 },
    ],
    101,
  ],
  [
    'taken from the last source when the others have none',
    725,
    [{ price: 725, usdPrice: 0 }, undefined, { price: '725', usdPrice: '100' }],
    100,
  ],
  ['converted when the price has changed', 800, [{ price: 800 }, { price: 725, usdPrice: 100 }], 110.34],
  ['converted when a source has no number', 725, [{ price: 725, usdPrice: 'soon' }], 100],
])('the price in dollars is %s', (_, price, known, dollars) => {
  expect(houseDollars({ price, usdRate: '7.25' }, known)).toBe(dollars)
})

/**
 * In seconds, like the start and end below; `houseLink` is given the same moment in ms.
 */
const now = 1_800_000_000
const auction = { auctionStart: now - 60, auctionEnd: now + 60, orderStatus: 0, ebayItemUrl: 'https://house.example/5' } as AuctionDetail

test.each([
  ['opens the auction house while the auction runs', {}, {}, ['查看链接', true]],
  ['is disabled for an announced auction', {}, { announced: true }, ['查看链接', false]],
  ['is disabled before the start, even if not announced', { auctionStart: now + 5 }, {}, ['查看链接', false]],
  ['says that the auction is over', {}, { isOver: true }, ['已结束', false]],
  ['is missing once the card is shipped', { orderStatus: 3 }, {}, []],
  ['is missing without a URL', { ebayItemUrl: '' }, {}, []],
])('the link %s', (_, fields, { isOver = false, announced = false }: { isOver?: boolean; announced?: boolean }, expected) => {
  const link = houseLink({ ...auction, ...fields }, { isOver, announced }, now * 1000)
  expect(link ? [link.label, link.isOpen] : []).toEqual(expected)
})
