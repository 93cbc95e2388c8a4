import { toRaw, watch } from 'vue'
import type { PiniaPluginContext, StateTree } from 'pinia'
import { getStorage, setStorage } from '@/platform/storage'

declare module 'pinia' {
  export interface DefineStoreOptionsBase<S extends StateTree, Store> {
    /** Keeps the whole state on the device, under the store's id. A function is called once the earlier state is back. */
    persist?: true | ((state: StateTree) => void)
  }
}

/** Copies keep Maps and Sets only when nothing reactive is in the way. */
const takeState = (state: StateTree) => Object.fromEntries(Object.entries(state).map(([name, value]) => [name, toRaw(value)]))

/** What is null at first can be anything. */
const isAlike = (value: unknown, first: unknown) => first === null || (typeof value === typeof first && Array.isArray(value) === Array.isArray(first))

const restorers: (() => void)[] = []

/** For values that came after the stores had started without them. */
export function restoreStores() {
  for (const restore of restorers) restore()
}

/** For `createPinia()`: a store is complete before anybody reads it, and written once after each round of changes. */
export function persistStores({ store, options }: PiniaPluginContext) {
  const { persist } = options
  if (!persist) return
  const first: StateTree = takeState(store.$state)
  const restore = () => {
    const kept = Object.entries(getStorage<StateTree>(store.$id) ?? {})
    // Merged, so that fields that are new since then, or of another kind, have their first value.
    store.$patch(Object.fromEntries(kept.filter(([name, value]) => isAlike(value, first[name]))))
    if (persist !== true) persist(store.$state)
  }
  restore()
  restorers.push(restore)
  // Not by `$subscribe`, which is deaf to what follows a `$patch` in the same round.
  watch(
    () => store.$state,
    (state) => setStorage(store.$id, takeState(state)),
    { deep: true },
  )
}
