/*
 * Checks what the upload functions send and what they return, without a network. `answer` sets the
 * backend's replies, and the sending functions are mocked or `fetch` is stubbed, so that tests can
 * read the arguments that reach them. `beforeEach` makes an upload to a signed URL succeed, and a
 * failure case then replaces one of these defaults.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { TransportError } from '@/platform/http'
import { forgetLocalFile, type LocalFile } from '@/platform/localFiles'
import { compressImage } from '@/platform/media'
import { UnreadablePicture } from '@/platform/privateData'
import { putFile, uploadForm } from '@/platform/upload'
import { configApi } from '@/serve/config'
import { answer } from '@/test-answers'
import { uploadDocument, uploadImage, uploadImageByForm, uploadJsonToSignedUrl } from './uploads'

// With `spy`, the real functions still run, and their calls are recorded.
vi.mock('@/platform/localFiles', { spy: true })
vi.mock('@/platform/media', () => ({ compressImage: vi.fn() }))
vi.mock('@/platform/upload', () => ({ putFile: vi.fn(), uploadForm: vi.fn() }))

const megabyte = 1024 * 1024
/**
 * `size` is set apart from the blob, which stays empty, so that limits can be tested without
 * megabytes of data. 0.9 MB is 943718.4 bytes, hence the rounding.
 */
const photo = (megabytes: number): LocalFile => ({
  path: '',
  name: 'a.jpg',
  type: 'image/jpeg',
  blob: new Blob(),
  size: Math.round(megabytes * megabyte),
})

/**
 * The `%2F` in the path must be decoded to get the key `userUpImage/x.jpg`, but `putFile` must
 * receive the URL still encoded.
 */
const signedUrl = 'https://oss.example.com/userUpImage%2Fx.jpg?Signature=a%2Fb'

beforeEach(() => {
  answer(configApi.getSignUrl, signedUrl)
  vi.mocked(forgetLocalFile).mockClear()
  vi.mocked(putFile).mockReset().mockResolvedValue({ status: 200, body: '' })
})

// 0.9 MB isn't over 1 MB, so that photo is sent as it is. The 12 MB photo passes because the 10 MB
// limit applies to the compressed copy.
test.each([
  [0.9, undefined, 0.9],
  [1.5, 0.4, 0.4],
  [12, 9.9, 9.9],
])('photo sizes in MB: original %d, compressed %s, uploaded %s', async (size, compressed, sent) => {
  const copy = photo(compressed ?? 0.1)
  vi.mocked(compressImage).mockResolvedValue(copy)
  expect(await uploadImage(photo(size))).toEqual({ url: 'userUpImage/x.jpg' })
  const puts = vi.mocked(putFile).mock.calls.map(([url, file, type, options]) => [url, file.size, type, options])
  expect(puts).toEqual([[signedUrl, Math.round(sent * megabyte), 'image/jpeg', { timeout: 6000 }]])
  // Otherwise the phone would keep the copy until the app ends.
  expect(vi.mocked(forgetLocalFile).mock.calls).toEqual(compressed ? [[copy]] : [])
})

// With compression, the copy has exactly 10 MB, which is already too much. Without it, the
// original 12 MB count.
test.each([true, false])('refuses a photo of 10 MB or more, with compression: %s', async (compress) => {
  vi.mocked(compressImage).mockResolvedValue(photo(10))
  expect(await uploadImage(photo(12), { compress })).toEqual({ url: '', fault: 'told' })
  expect(dialogs.toast?.text).toBe('图片大小不得超过10MB，请压缩后再试')
  expect(putFile).not.toHaveBeenCalled()
})

test.each([
  ['the store refuses it', () => vi.mocked(putFile).mockResolvedValue({ status: 403, body: '' }), 'refused'],
  ['there is no reply', () => vi.mocked(putFile).mockRejectedValue(new TransportError('timeout', true)), 'unanswered'],
  ['the file is unreadable', () => vi.mocked(putFile).mockRejectedValue(new UnreadablePicture()), 'told'],
  ['the signed URL has no object key', () => answer(configApi.getSignUrl, 'https://oss.example.org/x.jpg'), 'unanswered'],
])('a photo is not stored when %s', async (_, prepare, fault) => {
  prepare()
  expect(await uploadImage(photo(0.1))).toEqual({ url: '', fault })
})

test('a form contains the policy of the store, but not the original file name', async () => {
  const policy = { policy: 'p', signature: 's', callback: 'c' }
  answer(configApi.getOssConfig, { host: 'https://oss.example.com', dir: 'userUpImage/', accessid: 'a', ...policy })
  vi.mocked(uploadForm).mockResolvedValue({ status: 200, body: '' })
  const { url } = await uploadImageByForm({ ...photo(0.1), name: 'a&b, 新#1?.jpg' })
  const [host, form] = vi.mocked(uploadForm).mock.calls[0] ?? []
  expect(url).toMatch(/^userUpImage\/[\w-]+\.jpg$/)
  // The name contains the current time, so it can't be written here in advance. The store's empty
  // reply names no URL, so `url` is the key: `dir` plus this name.
  const name = url.replace('userUpImage/', '')
  expect([host, form?.name, form?.file.name, form?.fields]).toEqual([
    'https://oss.example.com',
    'file',
    name,
    { ...policy, key: url, name, OSSAccessKeyId: 'a', success_action_status: '200' },
  ])
})

test('a picture sent as a form has the URL that the backend returns', async () => {
  answer(configApi.getOssConfig, { host: 'https://oss.example.com', dir: '' })
  const address = 'https://oss.example.com/userUpImage/a%20b.jpg'
  // Encoding the whole text turns `%20` into `%2520`, so decoding it once restores the address.
  // The address ends at the `&` before `size`.
  vi.mocked(uploadForm).mockResolvedValue({ status: 200, body: { data: encodeURIComponent(`filename=${address}&size=12`) } })
  expect(await uploadImageByForm(photo(0.1))).toEqual({ url: address })
})

test('an invoice is uploaded with its own type, and its full URL is returned', async () => {
  const address = 'https://oss.example.com/invoices/a.pdf'
  const asked = answer(configApi.getSignUrlV2, { url: `${address}?Signature=a` })
  // The trailing space must be trimmed, or the extension wouldn't be found. `.PDF` keeps its case
  // in the stored name and still selects the PDF type.
  const invoice = { ...photo(0.1), name: '发票 #1?.PDF ' }
  expect(await uploadDocument(invoice)).toEqual({ url: address })
  expect(asked).toEqual([{ fileName: expect.stringMatching(/^[\w-]+\.PDF$/) }])
  expect(putFile).toHaveBeenCalledExactlyOnceWith(`${address}?Signature=a`, invoice, 'application/pdf', { timeout: 20_000 })
})

test('a record is sent as JSON text within JSON, in UTF-16', async () => {
  const puts: Uint8Array[] = []
  vi.stubGlobal('fetch', async (_url: string, { body }: RequestInit) => {
    puts.push(body as Uint8Array)
    return new Response('')
  })
  expect(await uploadJsonToSignedUrl(signedUrl, { a: 1 })).toEqual({ url: 'userUpImage/x.jpg' })
  const [bytes] = puts
  // `{"a":1}` has 7 characters. The outer JSON adds two quotes and two backslashes, which makes 11
  // characters of 2 bytes each.
  expect(bytes?.length).toBe(22)
  expect(new TextDecoder('utf-16le').decode(bytes)).toBe(String.raw`"{\"a\":1}"`)
})
