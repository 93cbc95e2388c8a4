/*
 * Checks how the two tabs treat a lowest price of 0.
 */
import { expect, test } from 'vitest'
import { countChoices, createCardFilter } from '@/components/search/choices'
import { ebayAuctionFields } from '@/components/search/searchFields'
import { countAuctionChoices, quotationFields } from './zoneSearch'

test('a price of 0 is a limit for quotations, but not for auctions', () => {
  const choices = { ...createCardFilter().applied, lowest: '0', highest: '12.5' }
  expect(quotationFields(choices)).toEqual({ priceMin: 0, priceMax: 12.5 })
  // 12.5 dollars at 7.1 yuan per dollar are 88.75 yuan.
  expect(ebayAuctionFields(choices, 7.1)).toEqual({ priceMax: 88.75 })
  const free = { ...choices, highest: '' }
  // Only the lowest price of 0 is left, which counts as one filter or none.
  expect([countChoices(free), countAuctionChoices(free)]).toEqual([1, 0])
})
