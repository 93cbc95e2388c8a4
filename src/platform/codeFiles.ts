// Loads the app's code files. Older web views never retry a failed `import()`. So each file is fetched first, with
// retries, and `import()` then reads it from the browser's cache. Replaces vite's own preload helper.

/** A code file could not be loaded. Not a bug of the app. */
export class MissingCode extends Error {
  /** True when only a restart helps: a new release has removed the file, or the browser refuses to import it. */
  readonly needsRestart: boolean

  constructor(address: string, needsRestart: boolean) {
    super(`${address} did not come`)
    this.needsRestart = needsRestart
  }
}

/** Delays between attempts, in ms. */
const retryDelaysMs = [300, 1500]
/** A download that delivers nothing for this long is aborted: after a change of networks it may never end. */
const stallTimeoutMs = 10_000
/** When data of any code file last arrived. Files wait for each other on a slow line. */
let dataArrivedAt = 0

const files = new Map<string, Promise<void>>()
const styles = new Map<string, Promise<void>>()

/** Runs `load` once per address. Failures are forgotten, so that the next call retries. */
function once(known: Map<string, Promise<void>>, address: string, load: (address: string) => Promise<void>): Promise<void> {
  const found = known.get(address)
  if (found) return found
  const running = load(address).catch((error: unknown) => {
    known.delete(address)
    throw error
  })
  known.set(address, running)
  return running
}

/** True for files that the start page has loaded. */
const isLoadedAtStart = (address: string) =>
  document.querySelector(`script[src="${address}"], link[href="${address}"]:not([data-later])`) !== null

/** Downloads a file into the browser's cache. */
async function download(address: string, cache: RequestCache): Promise<'done' | 'failed' | 'stalled' | 'gone'> {
  const stop = new AbortController()
  const startedAt = performance.now()
  const timer = setInterval(() => {
    if (performance.now() - Math.max(startedAt, dataArrivedAt) >= stallTimeoutMs) stop.abort()
  }, 1000)
  try {
    const reply = await fetch(address, { cache, signal: stop.signal })
    // Many servers send the start page instead of a 404.
    if (reply.status === 404 || reply.headers.get('content-type')?.includes('html')) return 'gone'
    if (!reply.ok) return 'failed'
    const reader = reply.body?.getReader()
    while (reader && !(await reader.read()).done) dataArrivedAt = performance.now()
    return 'done'
  } catch {
    return stop.signal.aborted ? 'stalled' : 'failed'
  } finally {
    clearInterval(timer)
  }
}

async function fetchFile(address: string): Promise<void> {
  if (isLoadedAtStart(address)) return
  for (let attempt = 0; ; attempt++) {
    // Retries skip the cache, which may hold a broken copy.
    const result = await download(address, attempt > 0 ? 'reload' : 'default')
    if (result === 'done') return
    const pause = retryDelaysMs[attempt]
    // The second stall ends the attempts, so that the user doesn't wait longer for the button to retry.
    if (result === 'gone' || (result === 'stalled' && attempt > 0) || pause === undefined || !navigator.onLine)
      throw new MissingCode(address, result === 'gone')
    await new Promise((resolve) => void setTimeout(resolve, pause))
  }
}

const addStyles = (address: string) =>
  new Promise<void>((resolve, reject) => {
    if (isLoadedAtStart(address)) return resolve()
    const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', crossOrigin: '', href: address })
    link.dataset.later = ''
    link.addEventListener('load', () => resolve())
    link.addEventListener('error', () => {
      link.remove()
      reject(new MissingCode(address, false))
    })
    document.head.append(link)
  })

/** Loads code. `load` does the `import()`; `names` lists all files that it needs, itself included. */
export async function loadCode<Code>(load: () => Promise<Code>, names: string[] = []): Promise<Code> {
  const addresses = names.map((name) => import.meta.env.BASE_URL + name)
  await Promise.all(addresses.map((address) => once(files, address, fetchFile)))
  const code = load().catch((error: unknown) => {
    // Browsers word a failed import differently. Any other error is a bug in the loaded code.
    throw error instanceof TypeError && /import/i.test(error.message) ? new MissingCode(error.message, true) : error
  })
  await Promise.all(addresses.filter((address) => address.endsWith('.css')).map((address) => once(styles, address, addStyles)))
  return code
}
