import { takeEarlyResponse } from './earlyRequests'
import { decodeText } from './decode'
import { toLocalFile, type LocalFile } from './localFiles'

// For uploads of files see `upload.ts`.

/** There was no response: no connection, or a timeout. */
export class TransportError extends Error {
  readonly timedOut: boolean
  /** What arrived before the connection broke, on phones that provide it. */
  readonly body?: unknown

  constructor(message: string, timedOut = false, body?: unknown) {
    super(message)
    this.timedOut = timedOut
    this.body = body
  }
}

export interface HttpReply {
  status: number
  /** Parsed JSON, or text when the body isn't JSON. */
  body: unknown
}

interface RequestToSend {
  url: string
  method: string
  headers?: Record<string, string>
  data?: object
  timeout?: number
  /** The user isn't waiting for the response: other requests go first. */
  isBackground?: boolean
}

/** Default timeout in ms. The request client sets a shorter one. */
export const defaultTimeoutMs = 60_000

function queryOf(data: object): string {
  const pairs = Object.entries(data).filter(([, value]) => value !== undefined)
  return pairs
    .map(([key, value]) => [key, typeof value === 'object' ? JSON.stringify(value) : String(value)].map(encodeURIComponent).join('='))
    .join('&')
}

export function readBody(text: string): unknown {
  try {
    // oxlint-disable-next-line no-restricted-properties -- returned as unknown, so callers have to check it
    return JSON.parse(text)
  } catch {
    return text
  }
}

let running = 0
export const runningRequests = () => running

/** URLs that are being read through the browser's cache. */
const cachedReads = new Set<string>()

async function exchange(url: string, init: RequestInit, timeout = defaultTimeoutMs): Promise<HttpReply> {
  running += 1
  // Chromium holds a second GET of the same URL back until the first has its response, unless the second skips the cache. Others use
  // the cache, because skipping it costs a CORS preflight.
  const skipsCache = init.method === 'GET' && cachedReads.has(url)
  const isCachedRead = init.method === 'GET' && !skipsCache
  if (isCachedRead) cachedReads.add(url)
  const stop = new AbortController()
  const timer = setTimeout(() => stop.abort(), timeout)
  try {
    const response = await (takeEarlyResponse(url, init) ??
      fetch(url, { ...init, cache: skipsCache ? 'no-store' : 'default', signal: stop.signal }))
    return { status: response.status, body: readBody(await response.text()) }
  } catch {
    throw new TransportError(stop.signal.aborted ? 'timeout' : 'no connection', stop.signal.aborted)
  } finally {
    running -= 1
    if (isCachedRead) cachedReads.delete(url)
    clearTimeout(timer)
  }
}

/** Browsers open six connections to a host. */
const maxConnections = 6
/** Leaves connections free for requests that the user is waiting for. */
const maxBackgroundConnections = 4
const connections = { all: 0, background: 0 }
const queue: { isBackground: boolean; start: () => void }[] = []

const isFree = (isBackground: boolean) =>
  connections.all < maxConnections && !(isBackground && connections.background >= maxBackgroundConnections)

function countConnection(isBackground: boolean, change: 1 | -1) {
  connections.all += change
  if (isBackground) connections.background += change
}

/** Sends a request once a connection is free. In the browser's own queue, its timeout would already run. */
async function sendWhenFree(isBackground: boolean, send: () => Promise<HttpReply>): Promise<HttpReply> {
  if (isFree(isBackground)) countConnection(isBackground, 1)
  // The latest request goes first: earlier ones may belong to pages that the user has left.
  else await new Promise<void>((start) => void queue.unshift({ isBackground, start }))
  try {
    return await send()
  } finally {
    countConnection(isBackground, -1)
    const next = queue.find((waiting) => !waiting.isBackground) ?? queue[0]
    if (next && isFree(next.isBackground)) {
      queue.splice(queue.indexOf(next), 1)
      countConnection(next.isBackground, 1)
      next.start()
    }
  }
}

/** GET requests carry `data` in the query, all others as a JSON body. */
export const sendRequest = ({ isBackground = false, ...request }: RequestToSend): Promise<HttpReply> =>
  sendWhenFree(isBackground, () => sendNow(request))

function sendNow({ url, method, headers, data = {}, timeout }: RequestToSend): Promise<HttpReply> {
  if (method !== 'GET') return exchange(url, { method, headers, body: JSON.stringify(data) }, timeout)
  const query = queryOf(data)
  return exchange(query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url, { method, headers }, timeout)
}

export const putBytes = (
  url: string,
  body: Uint8Array<ArrayBuffer>,
  headers: Record<string, string> = {},
  { timeout }: { timeout?: number } = {},
) => exchange(url, { method: 'PUT', headers, body }, timeout)

export interface Progress {
  /** In bytes. */
  loaded: number
  /** 0 when unknown. */
  total: number
}

const nameOf = (url: string) => decodeText(url.split(/[?#]/)[0]?.split('/').pop() ?? '') || 'file'

/** Rejects with a TransportError, also for every status but 200. The timeout restarts with each chunk, so large files may take long. */
export async function downloadFile(url: string, { onProgress }: { onProgress?: (progress: Progress) => void } = {}): Promise<LocalFile> {
  const stop = new AbortController()
  let timer = setTimeout(() => stop.abort(), defaultTimeoutMs)
  try {
    const response = await fetch(url, { signal: stop.signal })
    if (response.status !== 200 || !response.body) throw new TransportError(`status ${response.status}`)
    const total = Number(response.headers.get('content-length') ?? 0)
    const parts: Uint8Array<ArrayBuffer>[] = []
    let loaded = 0
    const reader = response.body.getReader()
    for (let step = await reader.read(); !step.done; step = await reader.read()) {
      clearTimeout(timer)
      timer = setTimeout(() => stop.abort(), defaultTimeoutMs)
      parts.push(step.value)
      loaded += step.value.length
      // A compressed response is longer than its announced length.
      onProgress?.({ loaded, total: total && Math.max(total, loaded) })
    }
    return toLocalFile(new Blob(parts, { type: response.headers.get('content-type') ?? '' }), nameOf(url))
  } catch (error) {
    throw error instanceof TransportError
      ? error
      : new TransportError(stop.signal.aborted ? 'timeout' : 'no connection', stop.signal.aborted)
  } finally {
    clearTimeout(timer)
  }
}
