// The files that the running app asks for. Older web views remember an `import()` that failed, and refuse the file for
// good: so each is fetched first, and `import()` finds it in the browser's cache. Takes the place of vite's own helper.

/** Code that did not come: no fault of the app's. */
export class MissingCode extends Error {
  /** A new release took the file away, or the browser refuses it: only a start of the app brings it. */
  readonly needsRestart: boolean

  constructor(address: string, needsRestart: boolean) {
    super(`${address} did not come`)
    this.needsRestart = needsRestart
  }
}

/** Between the attempts, in ms. */
const pauses = [300, 1500]

const files = new Map<string, Promise<void>>()
const styles = new Map<string, Promise<void>>()

/** What runs is waited for, what came is not asked for again, what failed is. */
function once(known: Map<string, Promise<void>>, address: string, bring: (address: string) => Promise<void>): Promise<void> {
  const found = known.get(address)
  if (found) return found
  const running = bring(address).catch((error: unknown) => {
    known.delete(address)
    throw error
  })
  known.set(address, running)
  return running
}

/** They came with the page itself. */
const isOfStart = (address: string) =>
  document.querySelector(`script[src="${address}"], link[href="${address}"]:not([data-later])`) !== null

async function fetchFile(address: string): Promise<void> {
  if (isOfStart(address)) return
  for (let attempt = 0; ; attempt++) {
    // A copy that arrived broken would come out of the cache again.
    const reply = await fetch(address, { cache: attempt > 0 ? 'reload' : 'default' }).catch(() => undefined)
    // Many servers answer with the start page in place of what they don't have.
    const isGone = reply?.status === 404 || reply?.headers.get('content-type')?.includes('html')
    if (reply?.ok && !isGone && (await reply.arrayBuffer().catch(() => undefined))) return
    const pause = pauses[attempt]
    if (isGone || pause === undefined || !navigator.onLine) throw new MissingCode(address, isGone === true)
    await new Promise((resolve) => void setTimeout(resolve, pause))
  }
}

const addStyles = (address: string) =>
  new Promise<void>((resolve, reject) => {
    if (isOfStart(address)) return resolve()
    const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', crossOrigin: '', href: address })
    link.dataset.later = ''
    link.addEventListener('load', () => resolve())
    link.addEventListener('error', () => {
      link.remove()
      reject(new MissingCode(address, false))
    })
    document.head.append(link)
  })

/** `load` is the `import()` of a file, `names` all that it needs, itself too. */
export async function bringCode<Code>(load: () => Promise<Code>, names: string[] = []): Promise<Code> {
  const addresses = names.map((name) => import.meta.env.BASE_URL + name)
  await Promise.all(addresses.map((address) => once(files, address, fetchFile)))
  const code = load().catch((error: unknown) => {
    // Each browser has words of its own for it; what the code itself throws is a fault.
    throw error instanceof TypeError && /import/i.test(error.message) ? new MissingCode(error.message, true) : error
  })
  await Promise.all(addresses.filter((address) => address.endsWith('.css')).map((address) => once(styles, address, addStyles)))
  return code
}
