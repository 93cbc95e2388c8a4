/*
 * Drives a photo slot through overlapping, failing and repeated uploads. The mocked `uploadImage`
 * leaves every upload open until the test ends it, so results can arrive in any order, and `kept`
 * shows which local files the slot still holds.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { toLocalFile, type LocalFile } from '@/platform/localFiles'
import { uploadImage, type UploadResult } from '@/services/uploads'
import { createPhotoSlot } from './photoSlot'

vi.mock('@/services/uploads', () => ({ uploadImage: vi.fn() }))

/** Local files that have not been released, by path. */
const kept = new Map<string, string>()
function file(name: string): LocalFile {
  const made = toLocalFile(new Blob(), name)
  kept.set(made.path, name)
  return made
}

/** Running uploads; the test ends them. */
let uploads: { name: string; end: (result: UploadResult) => void }[] = []
const stored = (name: string) => ({ url: `key-${name}` })
const broken: UploadResult = { url: '', fault: 'refused' }
/**
 * A timer runs after the pending promise steps, so by then the slot has loaded its file and called
 * `uploadImage`.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => {
  uploads = []
  kept.clear()
  // Revoking a path strikes it from `kept`; a file left there at the end of a test was not
  // released.
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation((path) => void kept.delete(path))
  dialogs.toast = undefined
  vi.mocked(uploadImage).mockImplementation(({ name }) => new Promise((end) => uploads.push({ name, end })))
})

async function put(slot: ReturnType<typeof createPhotoSlot>, name: string) {
  const done = slot.put(file(name))
  await settle()
  return { done, ...uploads.at(-1) }
}

test('an upload that was cancelled or replaced has no effect, and fails silently', async () => {
  const slot = createPhotoSlot()
  const cancelled = await put(slot, 'cancelled')
  // Cancelling only clears the slot's state. The upload itself runs on, and its file is released
  // once its result arrives.
  slot.cancel()
  const replaced = await put(slot, 'replaced')
  const last = await put(slot, 'last')
  cancelled.end?.(stored('cancelled'))
  last.end?.(stored('last'))
  // This failure arrives after the newest photo is stored, and must neither set `failed` nor show
  // a toast.
  replaced.end?.(broken)
  expect(await Promise.all([cancelled.done, replaced.done, last.done])).toEqual([false, false, true])
  expect([slot.photo?.key, slot.uploading, dialogs.toast]).toEqual(['key-last', undefined, undefined])
  expect([...kept.values()]).toEqual(['last'])
})

test('a failed upload keeps the previous photo, and can be retried', async () => {
  const slot = createPhotoSlot()
  slot.showUploaded('earlier')
  const { done, end } = await put(slot, 'new')
  end?.(broken)
  expect(await done).toBe(false)
  expect([slot.photo?.key, slot.failed?.name, dialogs.toast?.text]).toEqual(['earlier', 'new', '上传失败，请重试'])
  // The failed file is both the one shown and the one loaded again, so the slot must not release
  // it when the retry starts.
  const again = slot.retry()
  await settle()
  uploads.at(-1)?.end(stored('new'))
  expect([await again, slot.photo?.key, slot.failed]).toEqual([true, 'key-new', undefined])
  slot.showUploaded(undefined)
  expect(kept.size).toBe(0)
})

test('retries once after a lost connection; a refused photo shows no second message', async () => {
  const slot = createPhotoSlot()
  const { done, end } = await put(slot, 'a')
  // An unanswered upload is repeated within the same `put`, so the second result comes from a new
  // entry in `uploads`. The fault `told` then drops the file instead of keeping it for a retry.
  end?.({ url: '', fault: 'unanswered' })
  await settle()
  uploads.at(-1)?.end({ url: '', fault: 'told' })
  expect(await done).toBe(false)
  expect([uploads.length, slot.failed, dialogs.toast]).toEqual([2, undefined, undefined])
  expect(kept.size).toBe(0)
})
