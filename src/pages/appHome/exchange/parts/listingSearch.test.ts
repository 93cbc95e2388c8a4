/*
 * Checks that the search for listed cards outlasts a change of account in storage, while the user
 * id is taken from the current account at each read.
 */
import { expect, test } from 'vitest'
import { getStorage, setStorage } from '@/platform/storage'
import { readListingSearch, resetListingSearch, searchByPrices } from './listingSearch'

const all = { ascSort: 'desc', searchother: 5, sortType: 'rmb_price', status: '0,1', switchSt: '4,5,6,7', type: 0 }

test('prices are stored on the phone, for any account; a reset finds only cards to exchange', () => {
  setStorage('token', 'of 5')
  setStorage('userId', 5)
  expect(readListingSearch()).toEqual(all)
  expect(searchByPrices(readListingSearch(), { priceMin: 100, priceMax: 500 })).toEqual({ ...all, priceMin: 100, priceMax: 500 })
  setStorage('userId', 6)
  expect(readListingSearch()).toEqual({ ...all, searchother: 6, priceMin: 100, priceMax: 500 })
  // The undefined lowest price removes the stored 100 instead of leaving it in force.
  searchByPrices(readListingSearch(), { priceMin: undefined, priceMax: 80 })
  expect(JSON.parse(getStorage('lastSearchData') ?? '')).toEqual({ ...all, searchother: 6, priceMax: 80 })
  expect(resetListingSearch()).toEqual({ ...all, searchother: 6, switchSt: '6' })
  expect(readListingSearch().switchSt).toBe('6')
  // Broken JSON counts as nothing stored, so the defaults return, without the prices and the
  // reset.
  setStorage('lastSearchData', '"{')
  expect(readListingSearch()).toEqual({ ...all, searchother: 6 })
})
