import { beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { compressImage, toLocalFile } from '@/platform/media'
import { configApi } from '@/serve/config'
import { answer } from '@/test-answers'
import { uploadImage, uploadJsonToSignedUrl } from './uploads'

vi.mock('@/platform/media', async (load) => ({ ...(await load<typeof import('@/platform/media')>()), compressImage: vi.fn() }))

const megabyte = 1024 * 1024
const photo = (megabytes: number) => toLocalFile(new Blob([new Uint8Array(Math.round(megabytes * megabyte))]))

const signedUrl = 'https://oss.example.com/userUpImage%2Fx.jpg?Signature=a%2Fb'
const puts: Uint8Array[] = []

beforeEach(() => {
  answer(configApi.getSignUrl, signedUrl)
  puts.length = 0
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    expect(url).toBe(signedUrl)
    puts.push(body as Uint8Array)
    return new Response('')
  })
})

test.each([
  [0.9, undefined, 0.9],
  [1.5, 0.4, 0.4],
  [12, 9.9, 9.9],
])('a photo of %d MB goes up with %s MB after compression', async (size, compressed, sent) => {
  vi.mocked(compressImage).mockResolvedValue(photo(compressed ?? 0.1))
  expect(await uploadImage({ filePath: photo(size).path })).toEqual({ statusCode: 200, url: 'userUpImage/x.jpg' })
  expect(puts.map(({ length }) => length)).toEqual([Math.round(sent * megabyte)])
})

test.each([true, false])('refuses a photo that still has 10 MB, compressed or not (%s)', async (compress) => {
  vi.mocked(compressImage).mockResolvedValue(photo(10))
  const title = '图片大小不得超过10MB，请压缩后再试'
  await expect(uploadImage({ filePath: photo(12).path }, '', compress)).rejects.toEqual({ statusCode: 400, title })
  expect([dialogs.toast?.text, puts.length]).toEqual([title, 0])
})

test('an address without a key is no upload', async () => {
  answer(configApi.getSignUrl, 'https://oss.example.org/x.jpg')
  expect(await uploadImage({ filePath: photo(0.1).path })).toBeUndefined()
})

test('a record travels as JSON text within JSON, in UTF-16', async () => {
  await uploadJsonToSignedUrl(signedUrl, { a: 1 })
  const [bytes] = puts
  expect(bytes?.length).toBe(22)
  expect(new TextDecoder('utf-16le').decode(bytes)).toBe(String.raw`"{\"a\":1}"`)
})
