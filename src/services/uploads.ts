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

// Files go straight to the object store: to an address that the backend signs for each, or as a form with its policy.

export interface UploadResult {
  /** Key of the stored object, for `thumbnail` and its like; of a document its address. Empty unless it is stored. */
  url: string
  /** `told`: it may not leave, and the user has read why. `unanswered`: no reply, or nowhere to send it. `refused`: by the store. */
  fault?: 'told' | 'unanswered' | 'refused'
}

const megabyte = 1024 * 1024
const largest = 10 * megabyte

/** The signature covers the type, whatever the file is. */
const signedType = 'image/jpeg'
const signedTimeout = 6000
const documentTimeout = 20_000

const nowhere: UploadResult = { url: '', fault: 'unanswered' }

function refuse(reason: string): UploadResult {
  toast(reason)
  return { url: '', fault: 'told' }
}

async function settle(url: string | ((body: unknown) => string), sending: Promise<HttpReply>): Promise<UploadResult> {
  try {
    const { status, body } = await sending
    if (status !== 200) return { url: '', fault: 'refused' }
    return { url: typeof url === 'string' ? url : url(body) }
  } catch (error) {
    if (error instanceof UnreadablePicture) return refuse('无法读取这张图片，请换成 JPG 或 PNG 格式')
    if (error instanceof TransportError) return nowhere
    throw error
  }
}

const addressOf = (signedUrl: string) => decodeText(signedUrl).split('?')[0] ?? ''

/** Empty when the address names no object. */
function getObjectKey(signedUrl: string): string {
  const path = addressOf(signedUrl)
  const start = path.indexOf('com/')
  return start < 0 ? '' : path.slice(start + 4)
}

/** Under which a file is stored: its user's name for it may hold signs that cut an address, or a list of keys, in two. */
const nameFor = ({ name }: LocalFile) => `${Date.now()}-${createId().slice(0, 8)}${/\.\w{1,5}$/.exec(name.trim())?.[0] ?? ''}`

/** Rejects for a file that cannot be read. */
export const fileToArrayBuffer = async (filePath: string): Promise<ArrayBuffer> => (await loadLocalFile(filePath)).blob.arrayBuffer()

const putSigned = (signedUrl: string, file: LocalFile, options?: UploadOptions): Promise<UploadResult> =>
  settle(getObjectKey(signedUrl), putFile(signedUrl, file, signedType, { timeout: signedTimeout, ...options }))

/** The store's answer, whatever it is. Rejects without one, and for a file that cannot be read. */
export async function uploadFileToSignedUrl(signedUrl: string, filePath: string): Promise<{ statusCode: number; data: unknown }> {
  const { status, body } = await putFile(signedUrl, await loadLocalFile(filePath), signedType, { timeout: signedTimeout })
  return { statusCode: status, data: body }
}

/** Share pages and the 3D viewer read the record as a JSON text within JSON, in UTF-16. */
function encodeRecord(record: unknown): Uint8Array<ArrayBuffer> {
  const text = JSON.stringify(JSON.stringify(record))
  const bytes = new DataView(new ArrayBuffer(text.length * 2))
  for (let index = 0; index < text.length; index++) bytes.setUint16(index * 2, text.charCodeAt(index), true)
  return new Uint8Array(bytes.buffer)
}

export const uploadJsonToSignedUrl = (signedUrl: string, record: unknown): Promise<UploadResult> =>
  settle(getObjectKey(signedUrl), putBytes(signedUrl, encodeRecord(record), { 'Content-Type': signedType }, { timeout: signedTimeout }))

async function fetchSignedUrl(): Promise<string | undefined> {
  const signedUrl = dataOf(await configApi.getSignUrl())
  // Without a key nobody would find the object again.
  return signedUrl && getObjectKey(signedUrl) ? signedUrl : undefined
}

/** Stores a record for a share page or the 3D viewer. */
export async function uploadJson(record: unknown): Promise<UploadResult> {
  const signedUrl = await fetchSignedUrl()
  return signedUrl ? uploadJsonToSignedUrl(signedUrl, record) : nowhere
}

interface PhotoOptions extends UploadOptions {
  /** "KVT": for the grading service, which searches by the photo. It keeps a fixed size instead of a quality. */
  kind?: string
  /** Off: a photo over 1 MB goes as it is. */
  compress?: boolean
}

async function shrinkPhoto(photo: LocalFile, { kind, compress = true }: PhotoOptions): Promise<LocalFile> {
  if (photo.size <= megabyte || !compress) return photo
  return compressImage(photo, kind === 'KVT' ? { width: 900, height: 1300 } : { quality: 50 })
}

/** Sends a photo as small as it may be. Nobody sees the smaller copy: it goes as soon as it has been sent. */
async function sendShrunk(
  photo: LocalFile,
  options: PhotoOptions,
  send: (shrunk: LocalFile) => Promise<UploadResult>,
): Promise<UploadResult> {
  const shrunk = await shrinkPhoto(photo, options)
  try {
    return shrunk.size >= largest ? refuse('图片大小不得超过10MB，请压缩后再试') : await send(shrunk)
  } finally {
    if (shrunk !== photo) forgetLocalFile(shrunk)
  }
}

/** The road of every photo: `const { url } = await uploadImage(photo)`, and without a `url` it is not stored. */
export const uploadImage = (photo: LocalFile, options: PhotoOptions = {}): Promise<UploadResult> =>
  sendShrunk(photo, options, async (shrunk) => {
    const signedUrl = await fetchSignedUrl()
    return signedUrl ? putSigned(signedUrl, shrunk, options) : nowhere
  })

/** What the backend answers through the store: `filename=…&size=…`, encoded as a whole. Nothing where it hears of no object. */
const readAddress = (body: unknown) => /=([^&]+)/.exec(decodeText(String((body as { data?: unknown } | null)?.data ?? '')))?.[1]

/** The same by a form, for objects that the backend hears of from the store. */
export const uploadImageByForm = (photo: LocalFile, options: PhotoOptions = {}): Promise<UploadResult> =>
  sendShrunk(photo, options, async (shrunk) => {
    const policy = dataOf(await configApi.getOssConfig())
    if (!policy?.host) return nowhere
    const name = nameFor(shrunk)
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
    return settle((body) => readAddress(body) ?? key, uploadForm(policy.host, { file: { ...shrunk, name }, name: 'file', fields }, options))
  })

/** For invoices and other documents, which keep their type. */
export async function uploadDocument(file: LocalFile, options: UploadOptions = {}): Promise<UploadResult> {
  const data = dataOf(await configApi.getSignUrlV2({ fileName: nameFor(file) }))
  const signedUrl = typeof data === 'string' ? data : (data?.signUrl ?? data?.url ?? data?.signedUrl)
  if (!signedUrl) return nowhere
  const type = /\.pdf$/i.test(file.name.trim()) ? 'application/pdf' : 'application/octet-stream'
  return settle(addressOf(signedUrl), putFile(signedUrl, file, type, { timeout: documentTimeout, ...options }))
}
