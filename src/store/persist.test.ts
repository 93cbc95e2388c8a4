/*
 * Checks that a change made right after a `$patch`, before the next tick, still reaches the
 * storage.
 */
import { createPinia, defineStore } from 'pinia'
import { createApp, nextTick } from 'vue'
import { expect, test } from 'vitest'
import { getStorage } from '@/platform/storage'
import { persistStores } from './persist'

test('stores changes made by $patch and by an action in the same tick', async () => {
  const pinia = createPinia().use(persistStores)
  // Pinia applies its plugins only once it is installed in an app.
  createApp({}).use(pinia)
  const store = defineStore('kept', {
    state: () => ({ name: '', age: 0 }),
    persist: true,
    actions: {
      rename(name: string) {
        this.name = name
      },
    },
  })(pinia)
  store.$patch({ name: '', age: 1 })
  store.rename('林远')
  await nextTick()
  expect(getStorage('kept')).toEqual({ name: '林远', age: 1 })
})
