/*
 * Tests the upload queue with the picture chooser and the upload service mocked. `choose` sets the
 * files for one call of `add`, and `states` sums up each shown picture in a word, which the tests
 * poll because `add` returns before the uploads end.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { LocalFile } from '@/platform/localFiles'
import { chooseImages } from '@/platform/media'
import { uploadImageByForm, type UploadResult } from '@/services/uploads'
import { usePostPictures } from './usePostPictures'

vi.mock('@/platform/media', () => ({ chooseImages: vi.fn() }))
vi.mock('@/services/uploads', () => ({ uploadImageByForm: vi.fn() }))

const file = (name: string): LocalFile => ({ path: name, name, size: 1, type: '', blob: new Blob() })
/**
 * Replies by file name; a name without an entry uploads successfully.
 */
const results: Record<string, UploadResult> = {}
beforeEach(() => {
  vi.mocked(uploadImageByForm).mockImplementation(async ({ name }) => results[name] ?? { url: `key-${name}` })
})

function setUp() {
  // The scope is needed because `usePostPictures` registers a cleanup with `onScopeDispose`.
  const pictures = effectScope().run(usePostPictures)
  if (!pictures) throw new Error('no pictures')
  const states = () =>
    pictures.shown.value.map(
      ({ picture, progress, failed }) => `${picture} ${failed ? 'failed' : progress === undefined ? 'stored' : 'coming'}`,
    )
  const choose = (...names: string[]) => {
    vi.mocked(chooseImages).mockResolvedValueOnce(names.map(file))
    pictures.add()
  }
  return { ...pictures, states, choose }
}

test('a refused picture stops the uploads after it, and each can be retried', async () => {
  const { states, choose, retry, shown } = setUp()
  results.lost = { url: '', fault: 'unanswered' }
  // Only the fault "told" ends the queue: "a" still uploads after "lost", but "b" is marked as
  // failed without a request.
  results.large = { url: '', fault: 'told' }
  choose('lost', 'a', 'large', 'b')
  await vi.waitFor(() => expect(states()).toEqual(['lost failed', 'a stored', 'large failed', 'b failed']))
  retry(shown.value[3]?.id ?? '')
  await vi.waitFor(() => expect(states()[3]).toBe('b stored'))
})

test('removing a picture during its upload leaves the others unchanged', async () => {
  const { states, choose, remove, shown } = setUp()
  let end = () => {}
  // Holds back the upload of "c" alone; "d" and "e" wait for it in the queue.
  vi.mocked(uploadImageByForm).mockImplementationOnce(() => new Promise((resolve) => (end = () => resolve({ url: 'late' }))))
  choose('c', 'd', 'e')
  await vi.waitFor(() => expect(states()).toEqual(['c coming', 'd coming', 'e coming']))
  remove(shown.value[0]?.id ?? '')
  // The list has moved up, so this removes "d", which the queue must then skip to reach "e".
  remove(shown.value[0]?.id ?? '')
  end()
  await vi.waitFor(() => expect(states()).toEqual(['e stored']))
})
