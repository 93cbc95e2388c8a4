import { parseTarget } from './pages/query'

// What the first page shows is asked for while the app's code is on its way. `http.ts` finds the replies here.

interface Asked {
  headers: Record<string, string>
  time: number
  reply: Promise<Response>
}

const asked = new Map<string, Asked>()
/** In ms. What is older says little about the present, and a start that takes so long asks again. */
const patience = 6000

/** Resolves with the reply's JSON; with nothing when there is none. */
export async function askAhead(url: string, headers: Record<string, string>): Promise<unknown> {
  const stop = new AbortController()
  setTimeout(() => stop.abort(), patience)
  const reply = fetch(url, { headers, signal: stop.signal })
  asked.set(url, { headers, time: performance.now(), reply })
  try {
    return await (await reply).clone().json()
  } catch {
    return undefined
  }
}

/** Once, and never what was asked in another name. */
export function takeAhead(url: string, { method, headers = {} }: RequestInit): Promise<Response> | undefined {
  const found = method === 'GET' ? asked.get(url) : undefined
  if (!found) return undefined
  asked.delete(url)
  const present = new Headers(headers)
  const isSame = Object.entries(found.headers).every(([name, value]) => present.get(name) === value)
  return isSame && performance.now() - found.time < patience ? found.reply : undefined
}

export function fetchPicture(address: string) {
  const picture = new Image()
  picture.setAttribute('fetchpriority', 'high')
  picture.src = address
}

/** The page that the address names, before there are pages. */
export const addressedPage = () => parseTarget(location.hash.replace(/^#/, ''))
