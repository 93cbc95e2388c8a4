/*
 * Checks a favourites list against an array that plays the backend. Removing an entry there shifts
 * later ones forward, which is what paging has to cope with.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { useFavourites } from './useFavourites'

vi.mock('@/platform/pages', () => ({ usePage: () => ({ onTop: { value: true } }) }))

const listIds = () => Array.from({ length: 24 }, (_, i) => i + 1)

/**
 * Resolves once the first page of ten rows is loaded.
 */
async function openList(backend: number[], isFavorite?: boolean) {
  const load = async (page: number, size: number) => {
    const cardCabinet = backend.slice((page - 1) * size, page * size).map((cabinetId) => ({ cabinetId, isFavorite }))
    return { resultCode: 200, message: '', data: { cardCabinet } }
  }
  const keyOf = (row: { cabinetId: number; isFavorite?: boolean }) => row.cabinetId
  const list = effectScope().run(() => useFavourites({ current: () => true, search: { searched: '', searchCount: 0 }, load, keyOf }))
  if (!list) throw new Error('no list')
  await vi.waitFor(() => expect(list.rows).toHaveLength(10))
  return list
}

// Without 2 and 10, the backend's second page of ten starts at 13, so plain paging would miss 11
// and 12. `renew` still shows the removed rows; `refresh` drops them.
test('removed favourites keep their place until a refresh, and no row is skipped on later pages', async () => {
  const backend = listIds()
  const list = await openList(backend)
  for (const cabinetId of [2, 10]) {
    backend.splice(backend.indexOf(cabinetId), 1)
    list.update(cabinetId, { isFavorite: false })
  }
  while (list.state === 'idle') await list.loadMore()
  expect(list.keys).toEqual(listIds())
  await list.renew()
  expect(list.keys).toEqual(listIds())
  await list.refresh()
  expect(list.keys).toEqual(backend.slice(0, 10))
})

// The list marks loaded rows as favourites itself. Otherwise these would look removed and upset
// the paging.
test('all pages load when the backend marks no row as a favourite', async () => {
  const list = await openList(listIds(), false)
  while (list.state === 'idle') await list.loadMore()
  expect(list.keys).toEqual(listIds())
})
