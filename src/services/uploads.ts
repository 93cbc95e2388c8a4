import { decodeText } from '@/platform/decode'
import { toast } from '@/platform/dialogs'
import { putBytes, type HttpReply } from '@/platform/http'
import { compressImage, loadLocalFile } from '@/platform/media'
import { configApi } from '@/serve/config'

// Files go straight to the object store, each to an address that the backend signs for it.

const megabyte = 1024 * 1024
const largest = 10 * megabyte
const tooLarge = '图片大小不得超过10MB，请压缩后再试'

/** The store takes every object under this type, and the signature covers it. */
const headers = { 'Content-Type': 'image/jpeg' }
const timeout = 6000

export interface UploadResult {
  statusCode: number
  /** Key of the stored object; `getOssImgurl` makes an address of it. */
  url: string
}

/** Empty when the address names no object. */
export function getObjectKey(signedUrl: string): string {
  const [path = ''] = decodeText(signedUrl).split('?')
  const start = path.indexOf('com/')
  return start < 0 ? '' : path.slice(start + 4)
}

/** Rejects for a file that cannot be read. */
export const fileToArrayBuffer = async (filePath: string): Promise<ArrayBuffer> => (await loadLocalFile(filePath)).blob.arrayBuffer()

/** Resolves for every status; rejects without a reply. */
export const uploadFileToSignedUrl = async (signedUrl: string, filePath: string): Promise<HttpReply> =>
  putBytes(signedUrl, new Uint8Array(await fileToArrayBuffer(filePath)), headers, { timeout })

/** Share pages and the 3D viewer read the record as a JSON text within JSON, in UTF-16. */
function encodeRecord(record: unknown): Uint8Array<ArrayBuffer> {
  const text = JSON.stringify(JSON.stringify(record))
  const bytes = new DataView(new ArrayBuffer(text.length * 2))
  for (let index = 0; index < text.length; index++) bytes.setUint16(index * 2, text.charCodeAt(index), true)
  return new Uint8Array(bytes.buffer)
}

/** Rejects with the store's reply when it refuses; resolves with nothing when there is none. */
export async function uploadJsonToSignedUrl(signedUrl: string, record: unknown): Promise<HttpReply | undefined> {
  const reply = await putBytes(signedUrl, encodeRecord(record), headers, { timeout }).catch(() => undefined)
  return reply && reply.status !== 200 ? Promise.reject(reply) : reply
}

/** Stores a record and resolves with its key; nothing when any step failed. */
export async function uploadJson(record: unknown): Promise<string | undefined> {
  const signedUrl = await fetchSignedUrl()
  const reply = signedUrl && (await uploadJsonToSignedUrl(signedUrl, record).catch(() => undefined))
  return signedUrl && reply ? getObjectKey(signedUrl) || undefined : undefined
}

async function fetchSignedUrl(): Promise<string | undefined> {
  const reply = await configApi.getSignUrl()
  return reply?.resultCode === 200 ? reply.data : undefined
}

/** Photos of the grading service ("KVT") are searched by, so they keep a fixed size instead of a quality. */
const shrink = (kind: string) => (kind === 'KVT' ? { width: 900, height: 1300 } : { quality: 50 })

/**
 * Only a `statusCode` of 200 is a success. Resolves with nothing when the backend gives no address, and rejects
 * for a photo that is too large (which the user has been told), cannot be read or gets no reply.
 */
export async function uploadImage({ filePath }: { filePath: string }, kind = '', compress = true): Promise<UploadResult | undefined> {
  let file = await loadLocalFile(filePath)
  if (file.size > megabyte) {
    if (compress) file = await compressImage(file, shrink(kind))
    if (file.size >= largest) {
      toast(tooLarge)
      return Promise.reject({ statusCode: 400, title: tooLarge })
    }
  }
  const signedUrl = await fetchSignedUrl()
  const url = signedUrl && getObjectKey(signedUrl)
  // Without a key nobody would find the photo again.
  if (!url) return undefined
  const { status } = await uploadFileToSignedUrl(signedUrl, file.path)
  return { statusCode: status, url }
}
