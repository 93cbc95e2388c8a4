import type { LocalFile } from './media'

/** No reply came: no connection, or none in time. */
export class TransportError extends Error {
  readonly timedOut: boolean
  /** Some phones hand over what arrived before the connection broke. */
  readonly body?: unknown

  constructor(message: string, timedOut = false, body?: unknown) {
    super(message)
    this.timedOut = timedOut
    this.body = body
  }
}

export interface HttpReply {
  status: number
  body: unknown
}

interface RequestToSend {
  url: string
  method: string
  headers?: Record<string, string>
  data?: object
  timeout?: number
}

const PLATFORM_TIMEOUT = 60_000

function queryOf(data: object): string {
  const pairs = Object.entries(data).filter(([, value]) => value !== undefined)
  return pairs.map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(typeof value === 'object' ? JSON.stringify(value) : String(value))}`).join('&')
}

async function readBody(response: Response): Promise<unknown> {
  const text = await response.text()
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

async function attempt(url: string, init: RequestInit, timeout = PLATFORM_TIMEOUT): Promise<HttpReply> {
  const signal = AbortSignal.timeout(timeout)
  try {
    const response = await fetch(url, { ...init, signal })
    return { status: response.status, body: await readBody(response) }
  } catch {
    throw new TransportError(signal.aborted ? 'timeout' : 'no connection', signal.aborted)
  }
}

export function sendRequest({ url, method, headers, data = {}, timeout }: RequestToSend): Promise<HttpReply> {
  if (method !== 'GET') return attempt(url, { method, headers, body: JSON.stringify(data) }, timeout)
  const query = queryOf(data)
  return attempt(query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url, { method, headers }, timeout)
}

export const putBytes = (url: string, body: Blob | Uint8Array<ArrayBuffer>, headers: Record<string, string> = {}) => attempt(url, { method: 'PUT', headers, body })

export function uploadForm(url: string, { file, name, fields = {} }: { file: LocalFile; name: string; fields?: Record<string, string> }) {
  const form = new FormData()
  for (const [key, value] of Object.entries(fields)) form.append(key, value)
  form.append(name, file.blob, file.name)
  return attempt(url, { method: 'POST', body: form })
}

export async function downloadFile(url: string, { onProgress }: { onProgress?: (share: number) => void } = {}): Promise<LocalFile> {
  try {
    const response = await fetch(url)
    if (!response.ok || !response.body) throw new TransportError(`status ${response.status}`)
    const whole = Number(response.headers.get('content-length') ?? 0)
    const parts: Uint8Array<ArrayBuffer>[] = []
    let size = 0
    const reader = response.body.getReader()
    for (let step = await reader.read(); !step.done; step = await reader.read()) {
      parts.push(step.value)
      size += step.value.length
      if (whole > 0) onProgress?.(size / whole)
    }
    const blob = new Blob(parts, { type: response.headers.get('content-type') ?? '' })
    return { path: URL.createObjectURL(blob), name: url.split('/').pop()?.split('?')[0] ?? 'file', size: blob.size, type: blob.type, blob }
  } catch (error) {
    throw error instanceof TransportError ? error : new TransportError('no connection')
  }
}
