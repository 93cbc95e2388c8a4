/*
 * Runs the photo search from choosing a picture to reporting matches, with upload, picture size
 * and backend replies under the test's control. The searches check which address is sent for
 * matching, that `found` is called once or not at all, and when scanning ends.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { dialogs } from '@/platform/dialogs'
import { chooseImages, loadPicture } from '@/platform/media'
import { cabinetApi } from '@/serve/cabinet'
import { cardApi } from '@/serve/card'
import { uploadImage } from '@/services/uploads'
import { answer, hold, noReply } from '@/test-answers'
import { usePhotoSearch } from './usePhotoSearch'

vi.mock('@/services/uploads', () => ({ uploadImage: vi.fn() }))
// Only the two functions that need a real browser are replaced; the rest of the module stays as it
// is.
vi.mock('@/platform/media', async (load) => ({ ...(await load<object>()), chooseImages: vi.fn(), loadPicture: vi.fn() }))

const stored = 'https://pictures.example.com/card.jpg'
const photo = { path: 'blob:card', name: 'card.jpg', size: 1, type: '', blob: new Blob() }

// Toasts are shared between tests, so the last one is cleared. The defaults let choosing,
// uploading and measuring succeed, and a test overrides just the step it is about.
beforeEach(() => {
  dialogs.toast = undefined
  vi.mocked(chooseImages).mockResolvedValue([photo])
  vi.mocked(uploadImage).mockResolvedValue({ url: stored })
  vi.mocked(loadPicture).mockResolvedValue({ naturalWidth: 1000, naturalHeight: 1600 } as HTMLImageElement)
})

/**
 * The effect scope stands in for a component. `run` may return undefined by its type, hence the
 * check.
 */
function createSearch() {
  const found = vi.fn()
  const search = effectScope().run(() =>
    usePhotoSearch({ match: (url) => cabinetApi.getCardTradeInfoByImg({ url }), failure: '识别失败', found }),
  )
  if (!search) throw new Error('no search')
  return { search, found }
}

/**
 * The box from 0.25 to 0.75 on 1000 × 1600 pixels: x = 250, y = 400, width 0.5 × 1000 = 500,
 * height 0.5 × 1600 = 800.
 */
const cut = `${stored}?x-oss-process=image/crop,x_250,y_400,w_500,h_800`

// Detection only improves the search: with no card or no reply, the whole photo is searched.
test.each([
  ['the position of the card', [{ bbox: [0.25, 0.25, 0.75, 0.75] as [number, number, number, number] }], cut],
  ['no card', [], stored],
  ['nothing', noReply, stored],
])('searches also when the backend detects %s', async (_, detection, address) => {
  answer(cardApi.getCardDetectionByImg, detection)
  const asked = answer(cabinetApi.getCardTradeInfoByImg, [{ id: 'a' }])
  const { search, found } = createSearch()
  await search.start()
  expect(asked).toEqual([{ url: address }])
  expect(found).toHaveBeenCalledExactlyOnceWith([{ id: 'a' }], address)
  expect(search.isScanning).toBe(false)
})

test('searches by the whole photo when its size is unreadable', async () => {
  // The box holds fractions, which can't become pixels without the photo's size, so the uncropped
  // address is expected despite a detected card.
  vi.mocked(loadPicture).mockResolvedValue(undefined)
  answer(cardApi.getCardDetectionByImg, [{ bbox: [0, 0, 1, 1] }])
  const asked = answer(cabinetApi.getCardTradeInfoByImg, [])
  await createSearch().search.start()
  expect(asked).toEqual([{ url: stored }])
})

test('closing the overlay cancels the search at any stage', async () => {
  const detection = answer(cardApi.getCardDetectionByImg, [])
  const match = hold(cabinetApi.getCardTradeInfoByImg)
  const { search, found } = createSearch()
  // Ends the search in the middle of the upload, which then still succeeds. No detection may be
  // requested after that. The override holds for one call, so the later searches upload normally.
  vi.mocked(uploadImage).mockImplementationOnce(() => (search.end(), Promise.resolve({ url: stored })))
  await search.start()
  expect(detection).toEqual([])

  const closed = search.start()
  await vi.waitFor(() => expect(match.sent).toHaveLength(1))
  search.end()
  // A second search starts while the first still waits for its matches. The late answer to the
  // first must neither reach `found` nor stop the scanning that now belongs to the second.
  const next = search.start()
  await vi.waitFor(() => expect(match.sent).toHaveLength(2))
  await match.release([{ id: 'late' }])
  await closed
  expect([found.mock.calls, search.isScanning]).toEqual([[], true])
  await match.release([{ id: 'new' }])
  await next
  expect(found).toHaveBeenCalledExactlyOnceWith([{ id: 'new' }], stored)
})

// For the fault `told` no toast is expected, whereas an unanswered upload needs a message of its
// own.
test.each([
  ['could not be uploaded', 'unanswered', '图片上传失败，请重试'],
  ['was refused with a reason', 'told', undefined],
] as const)('a photo that %s closes the overlay', async (_, fault, words) => {
  vi.mocked(uploadImage).mockResolvedValue({ url: '', fault })
  const { search } = createSearch()
  await search.start()
  expect([search.isScanning, dialogs.toast?.text]).toEqual([false, words])
})

test("shows the page's own message when the search gets no response", async () => {
  answer(cardApi.getCardDetectionByImg, [])
  answer(cabinetApi.getCardTradeInfoByImg, noReply)
  const { search, found } = createSearch()
  await search.start()
  expect([found.mock.calls, search.isScanning, dialogs.toast?.text]).toEqual([[], false, '识别失败'])
})
