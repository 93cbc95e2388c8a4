import { createStore, delMany, entries, setMany, type UseStore } from 'idb-keyval'

// A copy in memory answers at once; IndexedDB is written behind it.
// Where the browser keeps nothing (private mode, full disk), the copy alone serves this run.

const sealedKeys = new Set(['token', 'refreshToken', 'IMToken'])
const profile = typeof location === 'undefined' ? '' : (new URLSearchParams(location.search).get('profile') ?? '')

const values = new Map<string, unknown>()
const waiting = new Map<string, unknown>()
let disk: UseStore | undefined
let deviceKey: CryptoKey | undefined
let writing: Promise<void> | undefined

interface Sealed {
  iv: Uint8Array<ArrayBuffer>
  bytes: ArrayBuffer
}

const isSealed = (value: unknown): value is Sealed => typeof value === 'object' && value !== null && 'iv' in value && 'bytes' in value

async function seal(value: unknown, key: CryptoKey): Promise<Sealed> {
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const bytes = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(JSON.stringify(value)))
  return { iv, bytes }
}

async function unseal({ iv, bytes }: Sealed, key: CryptoKey): Promise<unknown> {
  const text = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, bytes)
  return JSON.parse(new TextDecoder().decode(text))
}

/** A record handed out or taken in is a copy: changing it changes nothing here. */
function copy<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value
  try {
    return structuredClone(value)
  } catch {
    // Reactive records of the screens cannot be cloned as they are.
    return JSON.parse(JSON.stringify(value)) as T
  }
}

export function getStorage<T>(key: string): T | undefined {
  return copy(values.get(key)) as T | undefined
}

export function setStorage(key: string, value: unknown) {
  if (value === undefined) return removeStorage(key)
  const kept = copy(value)
  values.set(key, kept)
  waiting.set(key, kept)
  writeSoon()
}

export function removeStorage(key: string) {
  values.delete(key)
  waiting.set(key, undefined)
  writeSoon()
}

function writeSoon() {
  if (!disk || writing) return
  writing = Promise.resolve()
    .then(write)
    .catch(() => undefined)
    .finally(() => {
      writing = undefined
      if (waiting.size > 0 && disk) writeSoon()
    })
}

async function write() {
  if (!disk) return
  const changes = [...waiting]
  waiting.clear()
  const removed = changes.filter(([key, value]) => value === undefined || (sealedKeys.has(key) && !deviceKey)).map(([key]) => key)
  const kept: [string, unknown][] = []
  for (const [key, value] of changes) {
    if (removed.includes(key)) continue
    kept.push([key, sealedKeys.has(key) && deviceKey ? await seal(value, deviceKey) : value])
  }
  if (removed.length > 0) await delMany(removed, disk)
  if (kept.length > 0) await setMany(kept, disk)
}

/** Waits until everything set so far is on the disk, or cannot be. */
export async function flushStorage(): Promise<void> {
  while (writing) await writing
}

async function findDeviceKey(known: unknown, store: UseStore): Promise<CryptoKey | undefined> {
  if (typeof crypto === 'undefined' || !crypto.subtle) return undefined
  if (known instanceof CryptoKey) return known
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
  await setMany([['deviceKey', key]], store)
  return key
}

/** Before the first page. Never fails: without a disk the app starts with nothing remembered. */
export async function loadStorage(): Promise<void> {
  try {
    const store = createStore(`tessaro${profile && `-${profile}`}`, 'values')
    const kept = new Map(await entries<string, unknown>(store))
    const key = await findDeviceKey(kept.get('deviceKey'), store).catch(() => undefined)
    kept.delete('deviceKey')
    for (const [name, value] of kept) {
      if (values.has(name)) continue
      if (!sealedKeys.has(name)) values.set(name, value)
      else if (key && isSealed(value)) await unseal(value, key).then((open) => values.set(name, open), () => undefined)
    }
    deviceKey = key
    disk = store
    if (waiting.size > 0) writeSoon()
  } catch {
    disk = undefined
  }
}
