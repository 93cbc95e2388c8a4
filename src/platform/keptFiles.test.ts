// @vitest-environment node
import { expect, test, vi } from 'vitest'
import { findFile, keepFile } from './keptFiles'

// Node has no global `location` of its own, so the test supplies one.
Object.assign(globalThis, { location: new URL('http://localhost') })

test('files are stored even if the database rejects blobs', async () => {
  const { put } = IDBObjectStore.prototype
  // Refuses only blobs, so the first attempt of `keepFile` fails and its second, with the bytes,
  // reaches the real `put`.
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore, value: { file: unknown }, key) {
    if (value.file instanceof Blob) throw new DOMException('Error preparing Blob/File data to be stored in object store', 'UnknownError')
    return put.call(this, value, key)
  })
  await keepFile('1', { file: new Blob(['photo'], { type: 'image/png' }), name: 'a.png' })
  const found = await findFile('1')
  // The type must survive the way through bytes and back.
  expect([found?.name, found?.file.type, await found?.file.text()]).toEqual(['a.png', 'image/png', 'photo'])
})
