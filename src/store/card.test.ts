/*
 * Tests the stores for card choices and for favourites, each on a new Pinia, so that no state
 * passes from one test to the next. The favourites tests control when and how the backend replies,
 * because the row on the page and the loaded list change at different times.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import type { CabinetCard } from '@/serve/cabinet'
import { homeApi } from '@/serve/home'
import { answer, hold, refuse } from '@/test-answers'
import { useCardStore } from './card'
import { useCollectionStore } from './collectionStore'

beforeEach(() => setActivePinia(createPinia()))

test('keeps the chosen attributes of a card, and resets them to "全部"', () => {
  const card = useCardStore()
  const first = { ...card.cardData }
  card.addPlayer({ name: 'Typed' })
  card.addCardCabinetPlayer({ name: 'Typed' })
  card.updatePlayer()
  card.updateCard({ name: '仅新秀', id: 10001, checked: true }, 'rc')
  card.setCard({ year: '2020' })
  expect(card.playerList).toEqual([{ name: 'Typed' }])
  expect(card.cardData).toMatchObject({ year: '2020', rc: { id: 10001 }, auto: { id: 20003 } })
  card.clearCard()
  expect(card.cardData).toEqual(first)
  expect(card.playerList).toEqual([])
})

test('delGroup removes one card by its index, and none for index -1', () => {
  const card = useCardStore()
  const cards: CabinetCard[] = [1, 2, 3].map((cabinetId) => ({ cabinetId, userId: 1, type: 0, status: 0, switchSt: 4, imgs: '' }))
  card.updateGroupCardList(cards)
  card.delGroup(0)
  // An index of -1, as `findIndex` returns for a missing card, must not remove the last card.
  card.delGroup(-1)
  expect(card.groupCardList.map(({ cabinetId }) => cabinetId)).toEqual([2, 3])
})

test('updates the row at once, and keeps the list of the latest request', async () => {
  const collection = useCollectionStore()
  const row = { cardItemId: 7, isFavorite: false }
  const loads = hold(homeApi.getCollection)
  collection.applyFavorite(row, false)
  collection.applyFavorite(row, true)
  expect(row.isFavorite).toBe(true)
  await loads.release({ itemsInfo: [{ cardItemId: 7 }] }, 1)
  // This empty list arrives last but belongs to an outdated request, so it must not replace the
  // list with card 7.
  await loads.release({ itemsInfo: [] })
  expect(collection.cardList).toEqual([{ cardItemId: 7, isFavorite: true }])
})

// Type 0 adds a favourite and type 1 removes it. In the third case the backend refuses the
// removal, so the row must remain a favourite.
test.each([
  [0, undefined, true],
  [1, undefined, false],
  [1, refuse(429), true],
])('handleCollection with type %i', async (type, reply, isFavorite) => {
  answer(homeApi.addCollection, reply)
  answer(homeApi.delCollection, reply)
  answer(homeApi.getCollection, {})
  const row = { cardItemId: 7, isFavorite: type !== 0 }
  await useCollectionStore().handleCollection(type, row)
  expect(row.isFavorite).toBe(isFavorite)
})
