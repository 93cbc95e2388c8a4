import { expect, test, vi } from 'vitest'
import { useFavourites } from './useFavourites'

vi.mock('@/platform/pages', () => ({ usePage: () => ({ onTop: { value: true } }) }))

test('what was taken back stays in its place, and the pages behind it miss nothing', async () => {
  const backend = Array.from({ length: 24 }, (_, i) => i + 1)
  const load = async (page: number, size: number) => {
    const cardCabinet = backend.slice((page - 1) * size, page * size).map((cabinetId) => ({ cabinetId }))
    return { resultCode: 200, message: '', data: { cardCabinet } }
  }
  const keyOf = (row: { cabinetId: number; isFavorite?: boolean }) => row.cabinetId
  const list = useFavourites({ current: () => true, search: { searched: '', asked: 0 }, load, keyOf })
  await vi.waitFor(() => expect(list.rows).toHaveLength(10))
  for (const cabinetId of [2, 10]) {
    backend.splice(backend.indexOf(cabinetId), 1)
    list.update(cabinetId, { isFavorite: false })
  }
  while (list.state === 'idle') await list.loadMore()
  expect(list.keys).toEqual(Array.from({ length: 24 }, (_, i) => i + 1))
  await list.refresh()
  expect(list.keys).toEqual(backend.slice(0, 10))
})
