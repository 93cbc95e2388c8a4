/*
 * Runs `useSearch` with prepared API answers to check when the filter of a saved search takes
 * effect. `open` answers the warehouse request made at the start and creates the search in its own
 * effect scope. The first test holds back the sports, so that it can act while the filter is still
 * pending.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { cabinetApi } from '@/serve/cabinet'
import { orderApi } from '@/serve/order'
import { answer, hold } from '@/test-answers'
import { useSearch } from './useSearch'

const sports = [
  { id: 1, name: '篮球', ename: 'Basketball' },
  { id: 2, name: '足球', ename: 'Soccer' },
]

beforeEach(() => void setActivePinia(createPinia()))

function open(query: Parameters<typeof useSearch>[0]['query']) {
  answer(orderApi.getAllWarehouseList, [])
  // `useSearch` uses only `query` and `keep` of the page, so the cast covers the rest.
  const page = { query, keep: () => undefined } as unknown as Parameters<typeof useSearch>[0]
  const search = effectScope().run(() => useSearch(page))
  if (!search) throw new Error('no search')
  return search
}

test("a saved search's filter waits for the sports, and is dropped when the user searches for other words", async () => {
  const asked = hold(cabinetApi.getSportsList)
  const search = open({ searchParamInfo: '{"keyword":"Okoye","cardType":"足球","sign":1}' })
  expect([search.searched, search.sportsState]).toEqual(['Okoye', 'first'])

  search.text = 'Mungo'
  search.submit()
  expect(search.sportsState).toBe('ready')
  // The sports arrive after the submit has emptied the pending filters, so `sign` must not appear.
  await asked.release(sports)
  expect(search.searches.running).toMatchObject({ keyword: 'Mungo' })
  expect(search.searches.running).not.toHaveProperty('sign')
})

test('a saved search keeps the applied seller filter, and drops unconfirmed choices', async () => {
  answer(cabinetApi.getSportsList, sports)
  const search = open({})
  search.filters.running.draft.seller = 1
  search.filters.running.apply()
  Object.assign(search.filters.running.draft, { seller: 2, inWarehouse: true })
  search.runSaved({ keyword: 'Okoye', sign: 1 })
  // The saved filter is applied only after the sports have loaded, which happens asynchronously.
  await vi.waitUntil(() => search.filters.running.applied.signed)
  expect(search.filters.running.applied).toMatchObject({ seller: 1, inWarehouse: false })
})
