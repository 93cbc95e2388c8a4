import { markRaw, toRaw } from 'vue'
import type { StateTree } from 'pinia'
import { getStorage, setStorageUncopied, removeStorage, setStorage, storedKeys } from '@/platform/storage'
import type { StateStorage } from './persist'

// Stores each record under its own key. A new message changes only one chat: writing all chats each time would block a slow phone.

/** Replaces a record in the stored state. The record is stored under its own key. */
interface Reference {
  keptAs: string
}

const isReference = (value: object): value is Reference => typeof (value as Partial<Reference>).keptAs === 'string'

/** Marked records. Each has one reference object, shared by all places where the record occurs, because hundreds are written at once. */
const markedRecords = new WeakMap<object, { reference: Reference; sequence: number }>()
let markCount = 0

/**
 * Marks an immutable record: a change replaces it by a new one. Vue doesn't observe its fields, and `storeRecordsSeparately` stores it under
 * this name. Of several records with the same name, the newest is stored.
 */
export function markRecord<Kept extends object>(record: Kept, keptAs: string): Kept {
  markedRecords.set(record, { reference: { keptAs }, sequence: (markCount += 1) })
  return markRaw(record)
}

export const recordNameOf = (record: object) => markedRecords.get(record)?.reference.keptAs

/**
 * Copies the state without reactive proxies. Replaces marked records by references and collects them in `parts`.
 * `packed`: copies made so far, because the state holds some large lists twice.
 */
function pack(value: unknown, parts: Map<string, object>, packed = new Map<object, unknown>()): unknown {
  const raw = toRaw(value)
  if (typeof raw !== 'object' || raw === null) return raw
  const known = markedRecords.get(raw)
  if (known) {
    const { reference, sequence } = known
    const other = parts.get(reference.keptAs)
    if (!other || (markedRecords.get(other)?.sequence ?? 0) < sequence) parts.set(reference.keptAs, raw)
    return reference
  }
  const copy =
    packed.get(raw) ??
    (Array.isArray(raw)
      ? raw.map((item) => pack(item, parts, packed))
      : Object.fromEntries(Object.entries(raw).map(([key, item]) => [key, pack(item, parts, packed)])))
  packed.set(raw, copy)
  return copy
}

/** Puts the records back in place of their references. Skips records that another tab has removed. */
function unpack(value: unknown, parts: Map<string, object>): unknown {
  if (typeof value !== 'object' || value === null) return value
  if (isReference(value)) return parts.get(value.keptAs)
  if (Array.isArray(value)) return value.map((item) => unpack(item, parts)).filter((item) => item !== undefined)
  const entries = Object.entries(value).map(([key, item]) => [key, unpack(item, parts)] as const)
  return Object.fromEntries(entries.filter(([, item]) => item !== undefined))
}

/** Deep comparison. A field that is undefined equals a missing one. */
function isSame(one: unknown, other: unknown): boolean {
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return one === other
  const [a, b] = [one, other] as Record<string, unknown>[]
  return one === other || Object.keys({ ...a, ...b }).every((name) => isSame(a?.[name], b?.[name]))
}

/** For the `stateStorage` option of a store: stores marked records under their own keys, and writes only changed ones. */
export function storeRecordsSeparately(id: string): StateStorage {
  const start = `${id} `
  /** Not `id`: releases before 1.10 store whole records under that key and can't read references. */
  const listsKey = `${id}Lists`
  let hasOldFormat = false
  /** The stored records by name. */
  let written = new Map<string, object>()
  return {
    read() {
      written = new Map()
      for (const key of storedKeys(start)) {
        const keptAs = key.slice(start.length)
        const record = getStorage<object>(key)
        if (record) written.set(keptAs, markRecord(record, keptAs))
      }
      // This key exists only if an older release has written last: it is removed after its data is imported.
      const oldState = getStorage(id)
      hasOldFormat = oldState !== undefined
      return unpack(oldState ?? getStorage(listsKey) ?? {}, written) as StateTree
    },
    write(state) {
      const parts = new Map<string, object>()
      setStorageUncopied(listsKey, pack(state, parts))
      if (hasOldFormat) removeStorage(id)
      hasOldFormat = false
      // After each start the chat service delivers all chats again, most of them unchanged.
      for (const [keptAs, record] of parts) if (!isSame(written.get(keptAs), record)) setStorage(start + keptAs, record)
      for (const keptAs of written.keys()) if (!parts.has(keptAs)) removeStorage(start + keptAs)
      written = parts
    },
  }
}
