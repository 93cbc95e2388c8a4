import { decodeText } from '@/platform/decode'
import { toast } from '@/platform/dialogs'
import { putBytes, TransportError, type HttpReply } from '@/platform/http'
import { createId } from '@/platform/id'
import { forgetLocalFile, loadLocalFile, type LocalFile } from '@/platform/localFiles'
import { compressImage } from '@/platform/media'
import { UnreadablePicture } from '@/platform/privateData'
import { putFile, uploadForm, type UploadOptions } from '@/platform/upload'
import { configApi } from '@/serve/config'
import { dataOf } from '@/serve/operation'

// Files are uploaded directly to the object store: to a signed URL from the backend, or as a form with the store's policy.

export interface UploadResult {
  /** The stored object's key, for `thumbnail` and similar functions. For documents, the full URL. Empty after a failure. */
  url: string
  /**
   * `told`: the file was rejected before the upload, and a toast was shown. `unanswered`: no response from the backend or the
   * store. `refused`: rejected by the store.
   */
  fault?: 'told' | 'unanswered' | 'refused'
}

const megabyte = 1024 * 1024
const maxSize = 10 * megabyte

/** The signature includes this type, so it must be sent for every file. */
const signedType = 'image/jpeg'
const signedTimeout = 6000
const documentTimeout = 20_000

const noResponse: UploadResult = { url: '', fault: 'unanswered' }

function refuse(reason: string): UploadResult {
  toast(reason)
  return { url: '', fault: 'told' }
}

async function toUploadResult(url: string | ((body: unknown) => string), sending: Promise<HttpReply>): Promise<UploadResult> {
  try {
    const { status, body } = await sending
    if (status !== 200) return { url: '', fault: 'refused' }
    return { url: typeof url === 'string' ? url : url(body) }
  } catch (error) {
    if (error instanceof UnreadablePicture) return refuse('无法读取这张图片，请换成 JPG 或 PNG 格式')
    if (error instanceof TransportError) return noResponse
    throw error
  }
}

const addressOf = (signedUrl: string) => decodeText(signedUrl).split('?')[0] ?? ''

/** Returns empty text when the URL contains no object key. */
function getObjectKey(signedUrl: string): string {
  const path = addressOf(signedUrl)
  const start = path.indexOf('com/')
  return start < 0 ? '' : path.slice(start + 4)
}

/** A safe name for storage. The original name may contain characters that break a URL or a comma-separated list of keys. */
const createStoredName = ({ name }: LocalFile) => `${Date.now()}-${createId().slice(0, 8)}${/\.\w{1,5}$/.exec(name.trim())?.[0] ?? ''}`

/** Rejects when the file can't be read. */
export const fileToArrayBuffer = async (filePath: string): Promise<ArrayBuffer> => (await loadLocalFile(filePath)).blob.arrayBuffer()

const putSigned = (signedUrl: string, file: LocalFile, options?: UploadOptions): Promise<UploadResult> =>
  toUploadResult(getObjectKey(signedUrl), putFile(signedUrl, file, signedType, { timeout: signedTimeout, ...options }))

/** Returns the store's response, whatever its status. Rejects without a response, and when the file can't be read. */
export async function uploadFileToSignedUrl(signedUrl: string, filePath: string): Promise<{ statusCode: number; data: unknown }> {
  const { status, body } = await putFile(signedUrl, await loadLocalFile(filePath), signedType, { timeout: signedTimeout })
  return { statusCode: status, data: body }
}

/** Encodes a record as share pages and the 3D viewer expect it: JSON text inside JSON, in UTF-16. */
function encodeRecord(record: unknown): Uint8Array<ArrayBuffer> {
  const text = JSON.stringify(JSON.stringify(record))
  const bytes = new DataView(new ArrayBuffer(text.length * 2))
  for (let index = 0; index < text.length; index++) bytes.setUint16(index * 2, text.charCodeAt(index), true)
  return new Uint8Array(bytes.buffer)
}

export const uploadJsonToSignedUrl = (signedUrl: string, record: unknown): Promise<UploadResult> =>
  toUploadResult(
    getObjectKey(signedUrl),
    putBytes(signedUrl, encodeRecord(record), { 'Content-Type': signedType }, { timeout: signedTimeout }),
  )

async function fetchSignedUrl(): Promise<string | undefined> {
  const signedUrl = dataOf(await configApi.getSignUrl())
  // Without an object key, the uploaded file couldn't be found again.
  return signedUrl && getObjectKey(signedUrl) ? signedUrl : undefined
}

/** Uploads a record for a share page or the 3D viewer. */
export async function uploadJson(record: unknown): Promise<UploadResult> {
  const signedUrl = await fetchSignedUrl()
  return signedUrl ? uploadJsonToSignedUrl(signedUrl, record) : noResponse
}

interface PhotoOptions extends UploadOptions {
  /** "KVT": a photo for the grading service's search. It is resized to fixed dimensions instead of a lower quality. */
  kind?: string
  /** false: photos over 1 MB aren't compressed. */
  compress?: boolean
}

async function shrinkPhoto(photo: LocalFile, { kind, compress = true }: PhotoOptions): Promise<LocalFile> {
  if (photo.size <= megabyte || !compress) return photo
  return compressImage(photo, kind === 'KVT' ? { width: 900, height: 1300 } : { quality: 50 })
}

/** Compresses and sends a photo, then deletes the compressed copy. */
async function sendShrunk(
  photo: LocalFile,
  options: PhotoOptions,
  send: (shrunk: LocalFile) => Promise<UploadResult>,
): Promise<UploadResult> {
  const shrunk = await shrinkPhoto(photo, options)
  try {
    return shrunk.size >= maxSize ? refuse('图片大小不得超过10MB，请压缩后再试') : await send(shrunk)
  } finally {
    if (shrunk !== photo) forgetLocalFile(shrunk)
  }
}

/** Uploads a photo. Use it for all photos: `const { url } = await uploadImage(photo)`. `url` is empty after a failure. */
export const uploadImage = (photo: LocalFile, options: PhotoOptions = {}): Promise<UploadResult> =>
  sendShrunk(photo, options, async (shrunk) => {
    const signedUrl = await fetchSignedUrl()
    return signedUrl ? putSigned(signedUrl, shrunk, options) : noResponse
  })

/**
 * Reads the file's URL from the backend's response, which the store forwards: `filename=…&size=…`, encoded as a whole. Undefined
 * when there is none.
 */
const readAddress = (body: unknown) => /=([^&]+)/.exec(decodeText(String((body as { data?: unknown } | null)?.data ?? '')))?.[1]

/** Like `uploadImage`, but as a form. The store then notifies the backend of the new object. */
export const uploadImageByForm = (photo: LocalFile, options: PhotoOptions = {}): Promise<UploadResult> =>
  sendShrunk(photo, options, async (shrunk) => {
    const policy = dataOf(await configApi.getOssConfig())
    if (!policy?.host) return noResponse
    const name = createStoredName(shrunk)
    const key = policy.dir + name
    const fields = {
      name,
      key,
      OSSAccessKeyId: policy.accessid,
      policy: policy.policy,
      signature: policy.signature,
      callback: policy.callback,
      success_action_status: '200',
    }
    return toUploadResult(
      (body) => readAddress(body) ?? key,
      uploadForm(policy.host, { file: { ...shrunk, name }, name: 'file', fields }, options),
    )
  })

/** Uploads invoices and other documents with their own type. */
export async function uploadDocument(file: LocalFile, options: UploadOptions = {}): Promise<UploadResult> {
  const data = dataOf(await configApi.getSignUrlV2({ fileName: createStoredName(file) }))
  const signedUrl = typeof data === 'string' ? data : (data?.signUrl ?? data?.url ?? data?.signedUrl)
  if (!signedUrl) return noResponse
  const type = /\.pdf$/i.test(file.name.trim()) ? 'application/pdf' : 'application/octet-stream'
  return toUploadResult(addressOf(signedUrl), putFile(signedUrl, file, type, { timeout: documentTimeout, ...options }))
}
