import { markRaw, toRaw, watch } from 'vue'
import type { PiniaPluginContext, StateTree } from 'pinia'
import { getStorage, removeStorage, setStorage, storedKeys } from '@/platform/storage'

declare module 'pinia' {
  export interface DefineStoreOptionsBase<S extends StateTree, Store> {
    /** Keeps the whole state on the device, under the store's id. A function is called once the earlier state is back. */
    persist?: true | ((state: StateTree) => void)
  }
}

/** Stands in a kept state for a record that lies apart. */
interface Reference {
  keptAs: string
}

const isReference = (value: object): value is Reference => typeof (value as Partial<Reference>).keptAs === 'string'

interface Settled {
  keptAs?: string
  made: number
}

const settled = new WeakMap<object, Settled>()
let made = 0

/**
 * For records of which there are many and which never change: a new one replaces them. Nobody watches their inside.
 * `keptAs`: each lies under a key of its own, so that news of one chat writes no other. Of several with a name the newest
 * is kept.
 */
export function settle<Kept extends object>(record: Kept, keptAs?: string): Kept {
  settled.set(record, { keptAs, made: (made += 1) })
  return markRaw(record)
}

export const nameOf = (record: object) => settled.get(record)?.keptAs

/** A copy without anything reactive in it. Records with a name are put into `parts`. */
function pack(value: unknown, parts: Map<string, object>): unknown {
  const raw = toRaw(value)
  if (typeof raw !== 'object' || raw === null) return raw
  const known = settled.get(raw)
  if (known?.keptAs !== undefined) {
    const { keptAs } = known
    const other = parts.get(keptAs)
    if (!other || (settled.get(other)?.made ?? 0) < known.made) parts.set(keptAs, raw)
    return { keptAs } satisfies Reference
  }
  if (Array.isArray(raw)) return raw.map((item) => pack(item, parts))
  if (known || Object.getPrototypeOf(raw) !== Object.prototype) return raw
  return Object.fromEntries(Object.entries(raw).map(([key, item]) => [key, pack(item, parts)]))
}

/** What another tab has removed is left out. */
function unpack(value: unknown, parts: Map<string, object>): unknown {
  if (typeof value !== 'object' || value === null) return value
  if (isReference(value)) return parts.get(value.keptAs)
  if (Array.isArray(value)) return value.map((item) => unpack(item, parts)).filter((item) => item !== undefined)
  const entries = Object.entries(value).map(([key, item]) => [key, unpack(item, parts)] as const)
  return Object.fromEntries(entries.filter(([, item]) => item !== undefined))
}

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
  const first = { ...toRaw(store.$state) }
  const start = `${store.$id} `
  /** As they lie on the device. */
  let written = new Map<string, object>()

  function read(): StateTree {
    const kept = getStorage<StateTree>(store.$id) ?? {}
    for (const key of storedKeys(start)) {
      const keptAs = key.slice(start.length)
      const record = getStorage<object>(key)
      if (record) written.set(keptAs, settle(record, keptAs))
    }
    return written.size > 0 ? (unpack(kept, written) as StateTree) : kept
  }

  const restore = () => {
    // Merged, so that fields that are new since then, or of another kind, have their first value.
    store.$patch(Object.fromEntries(Object.entries(read()).filter(([name, value]) => isAlike(value, first[name]))))
    if (persist !== true) persist(store.$state)
    // Read records take the place of those that lie there.
    if (written.size > 0) pack(store.$state, written)
  }
  restore()
  restorers.push(restore)
  // Not by `$subscribe`, which is deaf to what follows a `$patch` in the same round.
  watch(
    () => store.$state,
    (state) => {
      const parts = new Map<string, object>()
      setStorage(store.$id, pack(state, parts))
      for (const [keptAs, record] of parts) if (written.get(keptAs) !== record) setStorage(start + keptAs, record)
      for (const keptAs of written.keys()) if (!parts.has(keptAs)) removeStorage(start + keptAs)
      written = parts
    },
    { deep: true },
  )
}
