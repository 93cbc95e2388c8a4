/*
 * Follows marked records from a store to the device storage and back after a simulated restart. A
 * spy on IndexedDB shows which keys are written, so those checks first wait a tick for the watcher
 * and then for a flush. Stored data carries over from one start to the next.
 */
import { createPinia, defineStore } from 'pinia'
import { createApp, nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { flushStorage, getStorage, loadStorage, removeStorage, setStorage, storedKeys } from '@/platform/storage'
import { storeRecordsSeparately, markRecord } from './recordStorage'
import { persistStores } from './persist'

interface Chat {
  id: string
  last: string
}

const useChats = defineStore('chats', {
  state: () => ({ list: [] as Chat[], byId: {} as Record<string, Chat> }),
  persist: true,
  stateStorage: storeRecordsSeparately('chats'),
})
const chat = (id: string, last: string) => markRecord({ id, last }, id)

/** Simulates a start of the app. */
function start() {
  const pinia = createPinia().use(persistStores)
  createApp({}).use(pinia)
  return useChats(pinia)
}

test('writes only the changed chat, also when all chats are delivered again after a restart', async () => {
  await loadStorage()
  const store = start()
  store.list = ['a', 'b', 'c'].map((id) => chat(id, '早'))
  store.byId = Object.fromEntries(store.list.map((one) => [one.id, one]))
  await nextTick()
  await flushStorage()

  const write = vi.spyOn(IDBObjectStore.prototype, 'put')
  // `list` still holds the older record.
  store.byId.b = chat('b', '晚')
  // c has to leave both places: one remaining reference would keep its record stored.
  delete store.byId.c
  store.list.pop()
  await nextTick()
  await flushStorage()
  // `list` is packed first, with the old b, but the record marked later wins, so the new text is
  // written.
  expect(write.mock.calls.map(([, key]) => key)).toEqual(['chatsLists', 'chats b'])
  expect(storedKeys('chats ')).toEqual(['chats a', 'chats b'])

  const [a, b] = [chat('a', '早'), chat('b', '晚')]
  const next = start()
  // Both places refer to b by name, so `list` now has the newer record too.
  expect(next.$state).toEqual({ list: [a, b], byId: { a, b } })
  // After a start, the chat service delivers equal copies.
  next.list = [a, b]
  next.byId = { a, b }
  await nextTick()
  await flushStorage()
  expect(write.mock.calls.slice(2).map(([, key]) => key)).toEqual(['chatsLists'])
  // Another tab deletes the chat.
  removeStorage('chats a')
  // The stored list still refers to a, but a reference without a record is dropped.
  expect(start().list).toEqual([b])
})

test('does not disturb the data of an older release, and imports it', async () => {
  await loadStorage()
  start().list = [chat('a', '早')]
  await nextTick()
  expect(getStorage('chats')).toBeUndefined()

  // Whole records under the plain id take precedence over `chatsLists` at the next start.
  setStorage('chats', { list: [{ id: 'a', last: '晚' }], byId: {} })
  const store = start()
  expect(store.list).toEqual([{ id: 'a', last: '晚' }])
  store.list = [chat('a', '晚')]
  await nextTick()
  // The first write after the import removes the old key; otherwise each start would import it
  // again.
  expect(getStorage('chats')).toBeUndefined()
  expect(start().list).toEqual([{ id: 'a', last: '晚' }])
})
