import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import type { CabinetCard } from '@/serve/cabinet'
import { homeApi } from '@/serve/home'
import { answer, hold, refuse } from '@/test-answers'
import { useCardStore } from './card'
import { useCollectionStore } from './collectionStore'

beforeEach(() => setActivePinia(createPinia()))

test('choices of a card are kept, and cleared down to "全部"', () => {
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

test('a group loses the one card at the index, and none for a card that is not in it', () => {
  const card = useCardStore()
  const cards: CabinetCard[] = [1, 2, 3].map((cabinetId) => ({ cabinetId, userId: 1, type: 0, status: 0, switchSt: 4, imgs: '' }))
  card.updateGroupCardList(cards)
  card.delGroup(0)
  card.delGroup(-1)
  expect(card.groupCardList.map(({ cabinetId }) => cabinetId)).toEqual([2, 3])
})

test('a row follows its heart, and the list the last load', async () => {
  const collection = useCollectionStore()
  const row = { cardItemId: 7, isFavorite: false }
  const loads = hold(homeApi.getCollection)
  collection.follow(row, false)
  collection.follow(row, true)
  expect(row.isFavorite).toBe(true)
  await loads.release({ itemsInfo: [{ cardItemId: 7 }] }, 1)
  await loads.release({ itemsInfo: [] })
  expect(collection.cardList).toEqual([{ cardItemId: 7, isFavorite: true }])
})

test.each([
  [0, undefined, true],
  [1, undefined, false],
  [1, refuse(429), true],
])('a favourite handled by type %i', async (type, reply, isFavorite) => {
  answer(homeApi.addCollection, reply)
  answer(homeApi.delCollection, reply)
  answer(homeApi.getCollection, {})
  const row = { cardItemId: 7, isFavorite: type !== 0 }
  await useCollectionStore().handleCollection(type, row)
  expect(row.isFavorite).toBe(isFavorite)
})
