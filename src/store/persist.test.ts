import { createPinia, defineStore } from 'pinia'
import { createApp, nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import * as storage from '@/platform/storage'
import { persistStores, settle } from './persist'

const { getStorage, removeStorage } = storage

/** As at each start of the app. */
function start<Store>(use: (pinia: ReturnType<typeof createPinia>) => Store): Store {
  const pinia = createPinia().use(persistStores)
  createApp({}).use(pinia)
  return use(pinia)
}

test('keeps everything of one round of changes, whichever way each was made', async () => {
  const store = start(
    defineStore('kept', {
      state: () => ({ name: '', age: 0 }),
      persist: true,
      actions: {
        rename(name: string) {
          this.name = name
        },
      },
    }),
  )
  store.$patch({ name: '', age: 1 })
  store.rename('林远')
  await nextTick()
  expect(getStorage('kept')).toEqual({ name: '林远', age: 1 })
})

test('of many chats only the changed one is written, and all are there after a restart', async () => {
  interface Chat {
    id: string
    last: string
  }
  const useChats = defineStore('chats', { state: () => ({ list: [] as Chat[], byId: {} as Record<string, Chat> }), persist: true })
  const chat = (id: string, last: string) => settle({ id, last }, id)
  const store = start(useChats)
  store.list = ['a', 'b', 'c'].map((id) => chat(id, '早'))
  store.byId = Object.fromEntries(store.list.map((one) => [one.id, one]))
  await nextTick()

  const write = vi.spyOn(IDBObjectStore.prototype, 'put')
  await storage.loadStorage()
  await storage.flushStorage()
  write.mockClear()
  // The list still shows it as it was.
  store.byId.b = chat('b', '晚')
  delete store.byId.c
  store.list.pop()
  await nextTick()
  await storage.flushStorage()
  expect(write.mock.calls.map(([, key]) => key)).toEqual(['chats', 'chats b'])
  expect(storage.storedKeys('chats ')).toEqual(['chats a', 'chats b'])

  expect(start(useChats).$state).toEqual({ list: [chat('a', '早'), chat('b', '晚')], byId: { a: chat('a', '早'), b: chat('b', '晚') } })
  // Another tab has deleted it.
  removeStorage('chats a')
  expect(start(useChats).list.map(({ id }) => id)).toEqual(['b'])
})
