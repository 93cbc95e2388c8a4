import { entries, get, promisifyRequest, update, type UseStore } from 'idb-keyval'
import { sandbox } from '@/settings'
import { copy } from './copy'
import { openDatabase } from './database'
import { createId } from './id'

// Values are read from memory. Changes are written to IndexedDB in the background.
// Where the browser has no storage (private mode, full disk), values exist only until the app closes.
// Tabs with the same `?profile` share a database. When the account changes in one tab, the others still hold the
// previous account's values: they stop writing and restart.

/** Secrets, stored under these keys or as fields of a record. They are only stored encrypted. */
const secrets = ['token', 'refreshToken', 'IMToken']
const deviceKeyName = 'deviceKey'
/** Key of the id of the current sign-in. It changes at each sign-in and sign-out. */
export const signInKey = 'signIn'
/** Ms that the start of the app waits for the database. Values that arrive later are merged. */
const loadTimeoutMs = 3000

const values = new Map<string, unknown>()
let database: UseStore | undefined
let deviceKey: CryptoKey | undefined
/** Ids of sign-ins that this tab has read or created. */
const knownSignIns = new Set<unknown>([undefined])
let tabs: BroadcastChannel | undefined
let onAccountChanged: (() => void) | undefined
let onLateLoad: (() => void) | undefined
let isDetached = false

interface Encrypted {
  iv: Uint8Array<ArrayBuffer>
  sealed: ArrayBuffer
}

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value)
const isEncrypted = (value: unknown): value is Encrypted => isRecord(value) && 'iv' in value && 'sealed' in value

async function encrypt(value: unknown, key: CryptoKey): Promise<Encrypted> {
  const iv = crypto.getRandomValues(new Uint8Array(12))
  return { iv, sealed: await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(JSON.stringify(value))) }
}

async function decrypt({ iv, sealed }: Encrypted, key: CryptoKey): Promise<unknown> {
  // oxlint-disable-next-line no-restricted-properties -- encrypted by this app
  return JSON.parse(new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, sealed)))
}

/** Prepares a value for the database: encrypts secrets, or removes them when there is no key. */
function protect(key: string, value: unknown): unknown {
  const hasSecret = secrets.includes(key) || (isRecord(value) && secrets.some((name) => name in value))
  if (!hasSecret || value === undefined) return value
  if (deviceKey) return encrypt(value, deviceKey)
  if (secrets.includes(key) || !isRecord(value)) return undefined
  return Object.fromEntries(Object.entries(value).filter(([name]) => !secrets.includes(name)))
}

/** Returns a copy, so that changing it doesn't change the stored value. */
export function getStorage<T>(key: string): T | undefined {
  return copy(values.get(key)) as T | undefined
}

/**
 * All keys with this prefix. Lists that several tabs change are stored with one key per item, because a whole list
 * would overwrite the items of other tabs.
 */
export const storedKeys = (prefix: string): string[] => [...values.keys()].filter((key) => key.startsWith(prefix))

export const setStorage = (key: string, value: unknown) => setStorageUncopied(key, copy(value))

/** Like `setStorage`, but doesn't copy the value. For large records that the caller no longer uses. */
export function setStorageUncopied(key: string, value: unknown) {
  if (value === undefined) return removeStorage(key)
  if (key === 'token' && !values.has(key)) renewSignInId()
  values.set(key, value)
  writeSoon(key)
}

export function removeStorage(key: string) {
  if (key === 'token' && values.has(key)) renewSignInId()
  values.delete(key)
  writeSoon(key)
}

function renewSignInId() {
  const name = createId()
  knownSignIns.add(name)
  setStorage(signInKey, name)
}

/** Sets the function that restarts the app after another tab has changed the account. */
export function onOtherSignIn(restart: () => void) {
  onAccountChanged = restart
  // The account may have changed before this call, while code was loading.
  if (isDetached) restart()
}

function notifyTabs(written: string[]) {
  // oxlint-disable-next-line unicorn/require-post-message-target-origin -- channels have no target origin
  if (database && written.includes(signInKey)) tabs?.postMessage(signInKey)
}

function detachDatabase() {
  if (!database) return
  database = undefined
  isDetached = true
  onAccountChanged?.()
}

const changed = new Set<string>()
/** At most two writes: one running and one queued. Later changes go into the next write. */
const writes = new Set<Promise<void>>()
let preparing = Promise.resolve()

/**
 * Starts writing in the same task, so that changes made while the page closes are still saved. Writes only wait for
 * each other's encryption; after that the database keeps their order.
 */
function writeSoon(key: string) {
  const isFirst = changed.size === 0
  changed.add(key)
  if (isFirst) continueWriting()
}

function continueWriting() {
  if (database) preparing = preparing.then(writeChanged)
}

async function writeChanged() {
  const store = database
  if (!store || changed.size === 0 || writes.size > 1) return
  const keys = [...changed]
  changed.clear()
  const parts = keys.map((key) => protect(key, values.get(key)))
  const kept = parts.some((part) => part instanceof Promise) ? await Promise.all(parts) : parts
  const write = put(store, keys, kept)
    .catch(() => writeSingly(store, keys))
    .then(() => notifyTabs(keys))
    .finally(() => {
      writes.delete(write)
      continueWriting()
    })
  writes.add(write)
}

const put = (store: UseStore, keys: string[], kept: unknown[]) =>
  store('readwrite', (table) => {
    const signIn = table.get(signInKey)
    signIn.addEventListener('success', () => {
      if (knownSignIns.has(signIn.result)) return
      table.transaction.abort()
      detachDatabase()
    })
    keys.forEach((key, index) => (kept[index] === undefined ? table.delete(key) : table.put(kept[index], key)))
    return promisifyRequest<void>(table.transaction)
  })

/**
 * Writes values one by one after a batch has failed. A value that fails again, for example because it is too large,
 * is deleted, so that no outdated one returns at the next start.
 */
async function writeSingly(store: UseStore, keys: string[]) {
  for (const key of keys) {
    if (!database) return
    try {
      await put(store, [key], [await protect(key, values.get(key))])
    } catch {
      await put(store, [key], [undefined]).catch(() => undefined)
    }
  }
}

/** Resolves when all changes are written, or can't be. */
export async function flushStorage(): Promise<void> {
  do {
    await preparing
    await Promise.all(writes)
  } while (database && changed.size > 0)
}

async function findDeviceKey(store: UseStore): Promise<CryptoKey | undefined> {
  if (typeof crypto === 'undefined' || !crypto.subtle) return undefined
  const known = await get<CryptoKey>(deviceKeyName, store)
  if (known) return known
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
  // Another tab may have stored its key first.
  await update<CryptoKey>(deviceKeyName, (quicker) => quicker ?? fresh, store)
  return get<CryptoKey>(deviceKeyName, store)
}

export function databaseName() {
  // `?profile=` gives tabs separate databases, so that one tester can play two people.
  const profile = sandbox && new URLSearchParams(location.search).get('profile')
  return profile ? `tessaro-${profile}` : 'tessaro'
}

async function readDatabase() {
  const place = databaseName()
  const store = openDatabase(place, 'values')
  const kept = await entries<string, unknown>(store)
  const key = await findDeviceKey(store).catch(() => undefined)
  const opened = await Promise.all(
    kept.map(
      async ([name, value]) => [name, isEncrypted(value) ? key && (await decrypt(value, key).catch(() => undefined)) : value] as const,
    ),
  )
  return { place, store, key, opened: opened.filter(([name]) => name !== deviceKeyName) }
}

/** Reloads these keys from the database, where another tab may have changed them. Does nothing when the account has changed. */
export async function rereadStorage(keys: string[]): Promise<void> {
  await flushStorage()
  const known = keys.map((key) => values.get(key))
  const kept = new Map(database && (await readDatabase().catch(() => undefined))?.opened)
  if (!database || kept.get(signInKey) !== values.get(signInKey)) return
  // Changes made in this tab while reading are newer.
  keys.forEach((key, index) => kept.has(key) && values.get(key) === known[index] && values.set(key, kept.get(key)))
}

type LoadedDatabase = Awaited<ReturnType<typeof readDatabase>>

function mergeDatabase({ place, store, key, opened }: LoadedDatabase, isNewer: (name: string) => boolean) {
  database = store
  deviceKey = key
  tabs = new BroadcastChannel(place)
  tabs.addEventListener('message', detachDatabase)
  for (const [name, value] of opened) {
    if (name === signInKey) knownSignIns.add(value)
    if (value !== undefined && !isNewer(name)) values.set(name, value)
  }
  continueWriting()
}

/** Reads the database before the first page opens. Never rejects: without a database the app starts empty. */
export async function loadStorage(): Promise<void> {
  const timeout = new Promise<undefined>((resolve) => void setTimeout(resolve, loadTimeoutMs))
  const reading = readDatabase().catch(() => undefined)
  const found = await Promise.race([reading, timeout])
  if (found) mergeDatabase(found, (name) => changed.has(name))
  else void reading.then((late) => late && mergeLateDatabase(late))
}

/** The app has started signed out. Changes made since then are kept only if the user has signed in meanwhile. */
function mergeLateDatabase(late: LoadedDatabase) {
  const hasSignedIn = values.has('token')
  mergeDatabase(late, (name) => hasSignedIn && changed.has(name))
  if (!hasSignedIn) onLateLoad?.()
}

/** Sets the function to call when the database has loaded after the start of the app. */
export function onLateDatabase(take: () => void) {
  onLateLoad = take
}
