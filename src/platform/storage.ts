import { entries, get, promisifyRequest, update, type UseStore } from 'idb-keyval'
import { sandbox } from '@/settings'
import { copy } from './copy'
import { openDisk } from './disk'
import { createId } from './id'

// A copy in memory answers at once; IndexedDB is written behind it.
// Where the browser keeps nothing (private mode, full disk), the copy alone serves this run.
// Tabs with the same `?profile` share the disk. When the account changes in one of them, the others hold the earlier
// person's values: from then on they write nothing, and start anew.

/** Sign-in secrets, as keys of their own or as fields of a stored record. On the disk they lie sealed or not at all. */
const secrets = ['token', 'refreshToken', 'IMToken']
const deviceKeyName = 'deviceKey'
/** Names the present sign-in: anew when a token comes, and when it goes. */
export const signInKey = 'signIn'
/** A disk that takes longer does not keep the app from starting; what it holds is taken when it comes. */
const loadingTime = 3000

const values = new Map<string, unknown>()
let disk: UseStore | undefined
let deviceKey: CryptoKey | undefined
/** Sign-ins that this tab has read or begun. */
const signIns = new Set<unknown>([undefined])
let tabs: BroadcastChannel | undefined
let startAnew: (() => void) | undefined
let takeLate: (() => void) | undefined
let hasLeft = false

interface Sealed {
  iv: Uint8Array<ArrayBuffer>
  sealed: ArrayBuffer
}

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value)
const isSealed = (value: unknown): value is Sealed => isRecord(value) && 'iv' in value && 'sealed' in value

async function seal(value: unknown, key: CryptoKey): Promise<Sealed> {
  const iv = crypto.getRandomValues(new Uint8Array(12))
  return { iv, sealed: await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(JSON.stringify(value))) }
}

async function unseal({ iv, sealed }: Sealed, key: CryptoKey): Promise<unknown> {
  // oxlint-disable-next-line no-restricted-properties -- sealed by this app
  return JSON.parse(new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, sealed)))
}

/** What may lie on the disk for a value; nothing for a secret that cannot be sealed. */
function protect(key: string, value: unknown): unknown {
  const hasSecret = secrets.includes(key) || (isRecord(value) && secrets.some((name) => name in value))
  if (!hasSecret || value === undefined) return value
  if (deviceKey) return seal(value, deviceKey)
  if (secrets.includes(key) || !isRecord(value)) return undefined
  return Object.fromEntries(Object.entries(value).filter(([name]) => !secrets.includes(name)))
}

/** A record handed out or taken in is a copy: changing it changes nothing here. */
export function getStorage<T>(key: string): T | undefined {
  return copy(values.get(key)) as T | undefined
}

/** Keys that begin so. What several tabs write at a time lies under a key for each part: a whole list would lose what the others put there. */
export const storedKeys = (start: string): string[] => [...values.keys()].filter((key) => key.startsWith(start))

export const setStorage = (key: string, value: unknown) => giveStorage(key, copy(value))

/** The same for what was made only for this: large records are not copied once more. */
export function giveStorage(key: string, value: unknown) {
  if (value === undefined) return removeStorage(key)
  if (key === 'token' && !values.has(key)) nameSignIn()
  values.set(key, value)
  writeSoon(key)
}

export function removeStorage(key: string) {
  if (key === 'token' && values.has(key)) nameSignIn()
  values.delete(key)
  writeSoon(key)
}

function nameSignIn() {
  const name = createId()
  signIns.add(name)
  setStorage(signInKey, name)
}

/** For `restart`, once another tab has changed the account. */
export function onOtherSignIn(restart: () => void) {
  startAnew = restart
  // It may have happened while the app's code was on its way.
  if (hasLeft) restart()
}

function tellTabs(written: string[]) {
  // oxlint-disable-next-line unicorn/require-post-message-target-origin -- that is for windows
  if (disk && written.includes(signInKey)) tabs?.postMessage(signInKey)
}

function leaveDisk() {
  if (!disk) return
  disk = undefined
  hasLeft = true
  startAnew?.()
}

const changed = new Set<string>()
/** One that runs, and one that waits for it: what changes meanwhile goes with the next. */
const writes = new Set<Promise<void>>()
let preparing = Promise.resolve()

/**
 * Starts within the same task, so that what a page saves while the browser leaves it still arrives.
 * Batches wait for each other only until they are sealed: from there on the database keeps their order.
 */
function writeSoon(key: string) {
  const isFirst = changed.size === 0
  changed.add(key)
  if (isFirst) goOnWriting()
}

function goOnWriting() {
  if (disk) preparing = preparing.then(writeChanged)
}

async function writeChanged() {
  const store = disk
  if (!store || changed.size === 0 || writes.size > 1) return
  const keys = [...changed]
  changed.clear()
  const parts = keys.map((key) => protect(key, values.get(key)))
  const kept = parts.some((part) => part instanceof Promise) ? await Promise.all(parts) : parts
  const write = put(store, keys, kept)
    .catch(() => writeSingly(store, keys))
    .then(() => tellTabs(keys))
    .finally(() => {
      writes.delete(write)
      goOnWriting()
    })
  writes.add(write)
}

const put = (store: UseStore, keys: string[], kept: unknown[]) =>
  store('readwrite', (table) => {
    const signIn = table.get(signInKey)
    signIn.addEventListener('success', () => {
      if (signIns.has(signIn.result)) return
      table.transaction.abort()
      leaveDisk()
    })
    keys.forEach((key, index) => (kept[index] === undefined ? table.delete(key) : table.put(kept[index], key)))
    return promisifyRequest<void>(table.transaction)
  })

/** One value too many must not cost the others; it goes itself, so that no outdated one comes back at the next start. */
async function writeSingly(store: UseStore, keys: string[]) {
  for (const key of keys) {
    if (!disk) return
    try {
      await put(store, [key], [await protect(key, values.get(key))])
    } catch {
      await put(store, [key], [undefined]).catch(() => undefined)
    }
  }
}

/** Resolves when everything set so far is on the disk, or cannot be. */
export async function flushStorage(): Promise<void> {
  do {
    await preparing
    await Promise.all(writes)
  } while (disk && changed.size > 0)
}

async function findDeviceKey(store: UseStore): Promise<CryptoKey | undefined> {
  if (typeof crypto === 'undefined' || !crypto.subtle) return undefined
  const known = await get<CryptoKey>(deviceKeyName, store)
  if (known) return known
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
  // Another tab may have been quicker.
  await update<CryptoKey>(deviceKeyName, (quicker) => quicker ?? fresh, store)
  return get<CryptoKey>(deviceKeyName, store)
}

export function diskName() {
  // Two people in two tabs: for whoever tries the app out. Signing out would reach only one of them.
  const profile = sandbox && new URLSearchParams(location.search).get('profile')
  return profile ? `tessaro-${profile}` : 'tessaro'
}

async function readDisk() {
  const place = diskName()
  const store = openDisk(place, 'values')
  const kept = await entries<string, unknown>(store)
  const key = await findDeviceKey(store).catch(() => undefined)
  const opened = await Promise.all(
    kept.map(async ([name, value]) => [name, isSealed(value) ? key && (await unseal(value, key).catch(() => undefined)) : value] as const),
  )
  return { place, store, key, opened: opened.filter(([name]) => name !== deviceKeyName) }
}

/** Takes what another tab has written under these keys during the same sign-in. */
export async function rereadStorage(keys: string[]): Promise<void> {
  await flushStorage()
  const known = keys.map((key) => values.get(key))
  const kept = new Map(disk && (await readDisk().catch(() => undefined))?.opened)
  if (!disk || kept.get(signInKey) !== values.get(signInKey)) return
  // What changed here in the meantime is newer.
  keys.forEach((key, index) => kept.has(key) && values.get(key) === known[index] && values.set(key, kept.get(key)))
}

type Disk = Awaited<ReturnType<typeof readDisk>>

function takeDisk({ place, store, key, opened }: Disk, isNewer: (name: string) => boolean) {
  disk = store
  deviceKey = key
  tabs = new BroadcastChannel(place)
  tabs.addEventListener('message', leaveDisk)
  for (const [name, value] of opened) {
    if (name === signInKey) signIns.add(value)
    if (value !== undefined && !isNewer(name)) values.set(name, value)
  }
  goOnWriting()
}

/** Before the first page. Never fails: without a disk the app starts with nothing remembered. */
export async function loadStorage(): Promise<void> {
  const patience = new Promise<undefined>((resolve) => void setTimeout(resolve, loadingTime))
  const reading = readDisk().catch(() => undefined)
  const found = await Promise.race([reading, patience])
  if (found) takeDisk(found, (name) => changed.has(name))
  else void reading.then((late) => late && takeLateDisk(late))
}

/** The app has run as if nobody were signed in: what it wrote meanwhile counts only if somebody has signed in since. */
function takeLateDisk(late: Disk) {
  const hasSignedIn = values.has('token')
  takeDisk(late, (name) => hasSignedIn && changed.has(name))
  if (!hasSignedIn) takeLate?.()
}

/** For `take`, once the disk has come after the app had started without it. */
export function onLateDisk(take: () => void) {
  takeLate = take
}
