import { ChatError, codes } from '@/platform/im/protocol'
import { answer, refuse, state } from '../answer'
import { findPicture } from '../pictures'

// Pictures, videos and files in chats.

interface Stored {
  bytes: Uint8Array<ArrayBuffer>
  type: string
}

const files = state(() => new Map<string, Stored>())
const expected = state(() => new Set<string>())

/** Returns the URL as a path: the reader of the message may have opened the sandbox with another host name. */
export function prepareUpload(origin: string, { name }: { name: string }) {
  if (typeof name !== 'string') throw new ChatError(codes.notFound, '文件没有名称')
  const extension = /\.[a-z0-9]{1,5}$/i.exec(name)?.[0].toLowerCase() ?? ''
  const key = `${crypto.randomUUID()}${extension}`
  expected.add(key)
  return { address: `${origin}/chat/files`, key, url: `/chat/files/${key}` }
}

answer<Record<string, unknown>, undefined, 'POST'>({ method: 'POST', path: '/chat/files' }, async ({ data }) => {
  const file = Object.values(data).find((value) => value instanceof File)
  if (!file || typeof data.key !== 'string' || !expected.delete(data.key)) return refuse(403)
  files.set(data.key, { bytes: new Uint8Array(await file.arrayBuffer()), type: file.type })
  return undefined
})

/** Replaces the first frame of every video, which the sandbox can't extract. */
const still = `<svg xmlns="http://www.w3.org/2000/svg" width="360" height="480" viewBox="0 0 360 480"><rect width="360" height="480" fill="#0b2f33"/>
<rect x="96" y="112" width="168" height="236" rx="12" fill="#06797a"/><rect x="108" y="124" width="144" height="180" rx="6" fill="#45c5c6"/>
<path d="M120 290l44-60 30 34 22-22 26 48z" fill="#e8f7f7"/><circle cx="216" cy="168" r="16" fill="#fff"/></svg>`

const media = /^(image|video|audio)\//

answer({ method: 'GET', path: '/chat/files/:key' }, async ({ params, data }) => {
  const file = files.get(params.key ?? '') ?? (await readSample(params.key ?? '')) ?? refuse(404)
  if ('vframe' in data) return new Response(still, { headers: { 'content-type': 'image/svg+xml' } })
  // Uploaded HTML or SVG must not run scripts on the app's origin.
  const type = media.test(file.type) && file.type !== 'image/svg+xml' ? file.type : 'application/octet-stream'
  return new Response(file.bytes, {
    headers: { 'content-type': type, 'x-content-type-options': 'nosniff', 'cache-control': 'max-age=600' },
  })
})

/** URL of a card's picture sent in a chat. */
export const sentPicture = (picture = '') => `/chat/files/${picture.split('/').at(-1)}`

async function readSample(key: string): Promise<Stored | undefined> {
  if (/^\d+(-back)?\.jpg$/.test(key)) return findPicture(`userUpImage/cards/${key}`)
  if (key !== sampleVideo) return undefined
  const { readFile } = await import('node:fs/promises')
  return { bytes: new Uint8Array(await readFile(new URL('sample.webm', import.meta.url))), type: 'video/webm' }
}

export const sampleVideo = 'sample.webm'
