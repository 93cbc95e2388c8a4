import { toRaw, watch } from 'vue'
import type { PiniaPluginContext, StateTree } from 'pinia'
import { getStorage, setStorage } from '@/platform/storage'

/** How a state lies on the device. */
export interface Keeper {
  read(): StateTree
  write(state: StateTree): void
}

declare module 'pinia' {
  export interface DefineStoreOptionsBase<S extends StateTree, Store> {
    /** Keeps the whole state on the device, under the store's id. A function is called once the earlier state is back. */
    persist?: true | ((state: StateTree) => void)
    /** In place of one value for all of it. */
    keeper?: Keeper
  }
}

/** Copies keep Maps and Sets only when nothing reactive is in the way. */
const takeState = (state: StateTree) => Object.fromEntries(Object.entries(state).map(([name, value]) => [name, toRaw(value)]))

const keepWhole = (id: string): Keeper => ({ read: () => getStorage(id) ?? {}, write: (state) => setStorage(id, takeState(state)) })

/** What is null at first can be anything. */
const isAlike = (value: unknown, first: unknown) =>
  first === null || (typeof value === typeof first && Array.isArray(value) === Array.isArray(first))

const restorers: (() => void)[] = []

/** For values that came after the stores had started without them. */
export function restoreStores() {
  for (const restore of restorers) restore()
}

/** For `createPinia()`: a store is complete before anybody reads it, and written once after each round of changes. */
export function persistStores({ store, options }: PiniaPluginContext) {
  const { persist, keeper = keepWhole(store.$id) } = options
  if (!persist) return
  const first: StateTree = takeState(store.$state)
  const restore = () => {
    // Merged, so that fields that are new since then, or of another kind, have their first value.
    store.$patch(Object.fromEntries(Object.entries(keeper.read()).filter(([name, value]) => isAlike(value, first[name]))))
    if (persist !== true) persist(store.$state)
  }
  restore()
  restorers.push(restore)
  // Not by `$subscribe`, which is deaf to what follows a `$patch` in the same round.
  watch(() => store.$state, keeper.write, { deep: true })
}
