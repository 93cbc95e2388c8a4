import { markRaw, toRaw } from 'vue'
import type { StateTree } from 'pinia'
import { getStorage, giveStorage, removeStorage, setStorage, storedKeys } from '@/platform/storage'
import type { Keeper } from './persist'

// One message changes one chat. Written in one piece, hundreds of them would stop a slow phone each time.

/** Stands in a kept state for a record that lies apart. */
interface Reference {
  keptAs: string
}

const isReference = (value: object): value is Reference => typeof (value as Partial<Reference>).keptAs === 'string'

/** One reference for all the places where the record stands: hundreds are written with each message. */
const settled = new WeakMap<object, { reference: Reference; made: number }>()
let made = 0

/**
 * For records of which there are many and which never change in place: a new one replaces them. Nobody watches their
 * inside, and `keepApart` writes each under this name. Of several with the same the newest is kept.
 */
export function settle<Kept extends object>(record: Kept, keptAs: string): Kept {
  settled.set(record, { reference: { keptAs }, made: (made += 1) })
  return markRaw(record)
}

export const nameOf = (record: object) => settled.get(record)?.reference.keptAs

/** A copy without anything reactive in it. Its settled records go into `parts`. */
function pack(value: unknown, parts: Map<string, object>): unknown {
  const raw = toRaw(value)
  if (typeof raw !== 'object' || raw === null) return raw
  const known = settled.get(raw)
  if (known) {
    const { reference, made: age } = known
    const other = parts.get(reference.keptAs)
    if (!other || (settled.get(other)?.made ?? 0) < age) parts.set(reference.keptAs, raw)
    return reference
  }
  if (Array.isArray(raw)) return raw.map((item) => pack(item, parts))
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

/** A field without a value is none. */
function isSame(one: unknown, other: unknown): boolean {
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return one === other
  const [a, b] = [one, other] as Record<string, unknown>[]
  return one === other || Object.keys({ ...a, ...b }).every((name) => isSame(a?.[name], b?.[name]))
}

/** For the `keeper` of a store: its settled records lie under keys of their own, and only new ones are written. */
export function keepApart(id: string): Keeper {
  const start = `${id} `
  /** Releases before 1.10 read and write whole records under the id itself, and can't read references. */
  const listsKey = `${id}Lists`
  let isEarlier = false
  /** As they lie on the device. */
  let written = new Map<string, object>()
  return {
    read() {
      written = new Map()
      for (const key of storedKeys(start)) {
        const keptAs = key.slice(start.length)
        const record = getStorage<object>(key)
        if (record) written.set(keptAs, settle(record, keptAs))
      }
      // Removed once it is taken over: if it is there, an earlier release has written last.
      const earlier = getStorage(id)
      isEarlier = earlier !== undefined
      return unpack(earlier ?? getStorage(listsKey) ?? {}, written) as StateTree
    },
    write(state) {
      const parts = new Map<string, object>()
      giveStorage(listsKey, pack(state, parts))
      if (isEarlier) removeStorage(id)
      isEarlier = false
      // At each start the chats hand over all of them anew.
      for (const [keptAs, record] of parts) if (!isSame(written.get(keptAs), record)) setStorage(start + keptAs, record)
      for (const keptAs of written.keys()) if (!parts.has(keptAs)) removeStorage(start + keptAs)
      written = parts
    },
  }
}
