import { toRaw, watch } from 'vue'
import type { PiniaPluginContext, StateTree } from 'pinia'
import { getStorage, setStorage } from '@/platform/storage'

/** Reads and writes a store's state on the device. */
export interface StateStorage {
  read(): StateTree
  write(state: StateTree): void
}

declare module 'pinia' {
  export interface DefineStoreOptionsBase<S extends StateTree, Store> {
    /** Stores the whole state on the device, under the store's id. A function is called after each restore. */
    persist?: true | ((state: StateTree) => void)
    /** Replaces the default, which stores the state as one value. */
    stateStorage?: StateStorage
  }
}

/** Removes the reactive proxies, which would prevent Maps and Sets from being copied. */
const takeState = (state: StateTree) => Object.fromEntries(Object.entries(state).map(([name, value]) => [name, toRaw(value)]))

const storeWhole = (id: string): StateStorage => ({ read: () => getStorage(id) ?? {}, write: (state) => setStorage(id, takeState(state)) })

/** True when a stored value has the type of the initial one. Any type is accepted for an initial null. */
const hasSameType = (value: unknown, first: unknown) =>
  first === null || (typeof value === typeof first && Array.isArray(value) === Array.isArray(first))

const restorers: (() => void)[] = []

/** Restores all stores again, for stored values that became readable only after the start. */
export function restoreStores() {
  for (const restore of restorers) restore()
}

/** Pinia plugin: restores a store when it is created, and writes it once per tick after changes. */
export function persistStores({ store, options }: PiniaPluginContext) {
  const { persist, stateStorage = storeWhole(store.$id) } = options
  if (!persist) return
  const first: StateTree = takeState(store.$state)
  const restore = () => {
    // Fields that are new, or whose type has changed, keep their initial value.
    store.$patch(Object.fromEntries(Object.entries(stateStorage.read()).filter(([name, value]) => hasSameType(value, first[name]))))
    if (persist !== true) persist(store.$state)
  }
  restore()
  restorers.push(restore)
  // `$subscribe` would miss changes that follow a `$patch` in the same tick.
  watch(() => store.$state, stateStorage.write, { deep: true })
}
