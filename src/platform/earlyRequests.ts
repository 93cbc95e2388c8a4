import { parseTarget } from './pages/query'

// Requests for the first page start while the app's code still loads. `http.ts` picks up their responses here.

interface EarlyRequest {
  headers: Record<string, string>
  time: number
  reply: Promise<Response>
}

const earlyRequests = new Map<string, EarlyRequest>()
/** Ms until an early request is aborted, and until its response counts as too old. */
const timeoutMs = 6000

/** Resolves with the response's JSON, or with nothing on failure. */
export async function requestEarly(url: string, headers: Record<string, string>): Promise<unknown> {
  const stop = new AbortController()
  setTimeout(() => stop.abort(), timeoutMs)
  const reply = fetch(url, { headers, signal: stop.signal })
  earlyRequests.set(url, { headers, time: performance.now(), reply })
  try {
    return await (await reply).clone().json()
  } catch {
    return undefined
  }
}

/**
 * Returns the early response for a URL, only once. Returns nothing when the headers differ, for example after another
 * account signed in.
 */
export function takeEarlyResponse(url: string, { method, headers = {} }: RequestInit): Promise<Response> | undefined {
  const found = method === 'GET' ? earlyRequests.get(url) : undefined
  if (!found) return undefined
  earlyRequests.delete(url)
  const present = new Headers(headers)
  const isSame = Object.entries(found.headers).every(([name, value]) => present.get(name) === value)
  return isSame && performance.now() - found.time < timeoutMs ? found.reply : undefined
}

export function fetchPicture(address: string) {
  const picture = new Image()
  picture.setAttribute('fetchpriority', 'high')
  picture.src = address
}

/** The page in the address bar, for code that runs before the page stack exists. */
export const addressedPage = () => parseTarget(location.hash.replace(/^#/, ''))
