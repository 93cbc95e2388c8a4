/*
 * Checks that stored values survive restarts, stay separate between accounts and outlast database
 * failures. Each call of `start` loads a fresh copy of the storage module, which stands for a
 * restart or for a second tab, since earlier copies keep working on the same database. Tests
 * therefore await `flushStorage` before they start the next copy, or it might load before the
 * values are written. Failures are simulated by replacing browser globals or IndexedDB methods.
 */
import { entries } from 'idb-keyval'
import { reactive } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import { openDatabase } from './database'

/** Starts the app with empty memory. */
async function start() {
  // Without the reset, the import would return the same module with its values still in memory,
  // and nothing would be read from the database.
  vi.resetModules()
  const storage = await import('./storage')
  await storage.loadStorage()
  return storage
}

/**
 * Bypasses the storage module, to see what is really in the database.
 */
const readStored = async () => new Map(await entries<string, unknown>(openDatabase('tessaro', 'values')))
/**
 * Flattens a stored value into searchable text. Buffers come first, because `Object.values` finds
 * nothing in an `ArrayBuffer` and a secret in it would go unnoticed. Latin-1 gives one character
 * per byte, so plain text between other bytes stays readable.
 */
const readText = (value: unknown): string =>
  value instanceof ArrayBuffer || ArrayBuffer.isView(value)
    ? new TextDecoder('latin1').decode(value as ArrayBuffer)
    : typeof value === 'object' && value
      ? Object.values(value).map(readText).join()
      : String(value)

// Brings back `crypto` and `indexedDB`, which some tests replace. Otherwise later tests would run
// without them.
afterEach(() => vi.unstubAllGlobals())

test('values keep their type after a restart, and removed ones stay removed', async () => {
  const first = await start()
  const kept = { userId: 7, flag: false, text: '7', list: [{ id: 1 }], map: { a: null } }
  for (const [key, value] of Object.entries(kept)) first.setStorage(key, value)
  // Both changes fall into one write, which sees only the final state and deletes the key.
  first.setStorage('gone', 1)
  first.removeStorage('gone')
  await first.flushStorage()

  const second = await start()
  expect(Object.fromEntries(Object.keys(kept).map((key) => [key, second.getStorage(key)]))).toEqual(kept)
  expect(second.getStorage('gone')).toBeUndefined()
})

test('records are copied when they are written and read, also reactive ones', async () => {
  const { getStorage, setStorage } = await start()
  // A Vue proxy can't be cloned by the browser's `structuredClone`, so this covers more than a
  // plain record would.
  const given = reactive({ tags: ['a'] })
  setStorage('record', given)
  given.tags.push('b')
  getStorage<typeof given>('record')?.tags.push('c')
  expect(getStorage('record')).toEqual({ tags: ['a'] })
})

test('tokens are stored encrypted and can be read after a restart', async () => {
  const first = await start()
  first.setStorage('token', 'secret-1')
  // Here the secret is a field. The whole record is then encrypted, not just that field.
  first.setStorage('user', { IMToken: { me: 'secret-2' }, userId: 7 })
  await first.flushStorage()
  expect([...(await readStored()).values()].map(readText).join()).not.toContain('secret')

  const second = await start()
  expect(second.getStorage('token')).toBe('secret-1')
  expect(second.getStorage('user')).toEqual({ IMToken: { me: 'secret-2' }, userId: 7 })
})

test('without encryption, tokens stay in memory', async () => {
  const { crypto } = globalThis
  // Without `subtle` no device key is created. `getRandomValues` only works when called on the
  // real `crypto` object, hence the `bind`.
  vi.stubGlobal('crypto', { getRandomValues: crypto.getRandomValues.bind(crypto) })
  const first = await start()
  first.setStorage('token', 'secret-1')
  first.setStorage('user', { IMToken: { me: 'secret-2' }, userId: 8 })
  await first.flushStorage()
  expect(first.getStorage('token')).toBe('secret-1')

  const second = await start()
  expect(second.getStorage('token')).toBeUndefined()
  // The record was stored without its secret field, while the `token` key was not stored at all.
  expect(second.getStorage('user')).toEqual({ userId: 8 })
})

test('two tabs with different profiles are two users', async () => {
  const first = await start()
  first.setStorage('userId', 7)
  await first.flushStorage()
  // The database name is read from the address while the storage loads, so the address has to
  // change before `start`. The profile only counts when `sandbox` is set.
  history.replaceState(null, '', '?profile=2')
  const second = await start()
  expect(second.getStorage('userId')).toBeUndefined()
  second.setStorage('userId', 8)
  await second.flushStorage()
  history.replaceState(null, '', '/')
  expect((await start()).getStorage('userId')).toBe(7)
})

test('after another tab has changed the account, a tab writes nothing more and restarts', async () => {
  const first = await start()
  first.setStorage('token', 'of 7')
  first.setStorage('userId', 7)
  await first.flushStorage()
  const second = await start()
  const restart = vi.fn()
  first.onOtherSignIn(restart)
  // Removing and setting the token each create a new sign-in id, and the last one reaches the
  // database. The first tab doesn't know that id, so its next write is aborted.
  second.removeStorage('token')
  second.setStorage('token', 'of 8')
  second.setStorage('userId', 8)
  await second.flushStorage()
  // The first tab may not know about the change yet.
  first.setStorage('token', 'new of 7')
  first.setStorage('shop', { userId: 7 })
  await first.flushStorage()

  const third = await start()
  expect(['token', 'userId', 'shop'].map((key) => third.getStorage(key))).toEqual(['of 8', 8, undefined])
  // The first tab can learn of the change from the channel message or from its own aborted write.
  // Whichever comes first detaches the database, and the other then does nothing.
  expect(restart).toHaveBeenCalledOnce()
})

test('a tab reloads tokens renewed by another tab, but not those of another sign-in', async () => {
  const first = await start()
  first.setStorage('token', 'old')
  await first.flushStorage()
  const second = await start()
  // Replacing an existing token keeps the sign-in id, so the first tab still accepts the
  // database's values.
  second.setStorage('token', 'new')
  await second.flushStorage()
  await first.rereadStorage(['token', 'refreshToken'])
  expect([first.getStorage('token'), first.getStorage('refreshToken')]).toEqual(['new', undefined])

  // Removing the token first makes this a new sign-in. The first tab then keeps its own token
  // instead of taking over the other account's.
  second.removeStorage('token')
  second.setStorage('token', 'of 8')
  await second.flushStorage()
  await first.rereadStorage(['token'])
  expect(first.getStorage('token')).toBe('new')
})

test('a value that cannot be stored affects neither the others nor the app', async () => {
  const first = await start()
  first.setStorage('big', 'old')
  await first.flushStorage()
  const put = IDBObjectStore.prototype.put
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore, value: unknown, key?: IDBValidKey) {
    // Fails in the batch and again when written alone. `big` comes first, so the batch stops
    // before `small`, which is only stored by the single writes.
    if (key === 'big') throw new DOMException('full', 'QuotaExceededError')
    return put.call(this, value, key)
  })
  first.setStorage('big', 'new')
  first.setStorage('small', 1)
  await first.flushStorage()
  expect(first.getStorage('big')).toBe('new')

  const second = await start()
  expect(second.getStorage('small')).toBe(1)
  // The old value is deleted too, because an outdated one must not return after a restart.
  expect(second.getStorage('big')).toBeUndefined()
})

test('fast changes lead to one running and one queued write, and the last value is stored', async () => {
  const { setStorage, flushStorage } = await start()
  // Set up after the start, so that transactions used for loading aren't counted.
  const begun = vi.spyOn(IDBDatabase.prototype, 'transaction')
  for (let count = 1; count <= 100; count++) {
    setStorage('count', count)
    // Enough time to begin a write, but not to finish it.
    for (let wait = 0; wait < 10; wait++) await Promise.resolve()
  }
  // While two writes are pending, further changes only gather in `changed`. Each finished write
  // then triggers the next, which picks up the latest count.
  expect(begun).toHaveBeenCalledTimes(2)
  await flushStorage()
  expect((await start()).getStorage('count')).toBe(100)
})

test('a slow database is merged when it has loaded, but its account is ignored after another sign-in', async () => {
  const first = await start()
  first.setStorage('token', 'of 7')
  first.setStorage('shop', 'old')
  await first.flushStorage()

  const open = IDBFactory.prototype.open
  async function startSlowly(meanwhile: (storage: typeof first) => void) {
    // Only `setTimeout` is faked, because the load timeout depends on it.
    vi.useFakeTimers({ toFake: ['setTimeout'] })
    let arrive = () => {}
    vi.spyOn(IDBFactory.prototype, 'open').mockImplementationOnce(function (this: IDBFactory, name: string) {
      const request = open.call(this, name)
      const { addEventListener } = request
      // Intercepts the assignment of `onsuccess` and holds the event back until `arrive` is
      // called. Only the first `open` is delayed.
      return Object.defineProperty(request, 'onsuccess', {
        set(heard: EventListener) {
          addEventListener.call(request, 'success', (event) => (arrive = () => heard(event)))
        },
      })
    })
    // Not awaited yet, because it can't finish before the clock is moved to the 3000 ms of the
    // load timeout.
    const starting = start()
    await vi.advanceTimersByTimeAsync(3000)
    vi.useRealTimers()
    const storage = await starting
    expect(storage.getStorage('token')).toBeUndefined()
    const taken = vi.fn()
    storage.onLateDatabase(taken)
    meanwhile(storage)
    arrive()
    await vi.waitFor(() => expect(storage.getStorage('shop')).toBeDefined())
    return { token: storage.getStorage('token'), shop: storage.getStorage('shop'), taken: taken.mock.calls.length }
  }
  // Nobody has signed in meanwhile, so the database wins even over the removal, and the app is
  // told about the late values.
  expect(await startSlowly((storage) => storage.removeStorage('token'))).toEqual({ token: 'of 7', shop: 'old', taken: 1 })
  // After a sign-in, keys changed since the start are kept. `shop` wasn't changed, so it still
  // comes from the database.
  expect(await startSlowly((storage) => storage.setStorage('token', 'of 8'))).toEqual({ token: 'of 8', shop: 'old', taken: 0 })
})

test('changes are stored after the browser has killed the database process', async () => {
  const first = await start()
  first.setStorage('token', 'old')
  await first.flushStorage()

  // Taken before the global is replaced, so that the iframe below can offer a working one.
  const { indexedDB } = globalThis
  const lost = () => {
    throw new DOMException('Connection to Indexed Database server lost. Refresh the page to try again', 'UnknownError')
  }
  // Only the first transaction fails. Closing the connection makes it unusable for a retry as
  // well.
  vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementationOnce(function (this: IDBDatabase) {
    this.close()
    return lost()
  })
  // Opening a new connection from the page fails too, so the value can only be stored through the
  // iframe's `indexedDB`.
  vi.stubGlobal('indexedDB', { open: lost })
  vi.spyOn(HTMLIFrameElement.prototype, 'contentWindow', 'get').mockReturnValue({ indexedDB } as Window)
  first.setStorage('token', 'new')
  await first.flushStorage()
  // The restart below has to open the database in the usual way.
  vi.unstubAllGlobals()

  expect((await start()).getStorage('token')).toBe('new')
})

test('without a database the app starts and keeps values in memory', async () => {
  vi.stubGlobal('indexedDB', undefined)
  const { getStorage, setStorage, flushStorage } = await start()
  setStorage('userId', 7)
  // Has to resolve although the change can never be written and stays in `changed`.
  await flushStorage()
  expect(getStorage('userId')).toBe(7)
})
