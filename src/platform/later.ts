import { runningRequests } from './http'
import { isOnline, onNetworkChange, whenIdle } from './system'

// What nobody waits for leaves the way to what the user looks at, and tells nobody when it does not come.

const pause = (ms: number) => new Promise<void>((resolve) => void setTimeout(resolve, ms))

const isWaitedFor = () => runningRequests() > 0 || [...document.querySelectorAll('img')].some(({ complete, loading }) => !complete && loading !== 'lazy')

/** Resolves once the present state is on the screen: what stands further down can be asked for then. */
export const whenPainted = () => new Promise<void>((resolve) => void requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(resolve))))

/** Resolves when replies and pictures have arrived; on a poor network after 3 s. */
export async function whenQuiet() {
  const patience = performance.now() + 3000
  // One reply leads to the next request: a single quiet moment may only be the gap between them.
  for (let quiet = 0; quiet < 3 && performance.now() < patience; quiet = isWaitedFor() ? 0 : quiet + 1) await pause(150)
  await whenIdle()
}

const whenOnline = () =>
  new Promise<void>((resolve) => {
    if (isOnline()) return resolve()
    const stop = onNetworkChange((isBack) => {
      if (!isBack) return
      stop()
      resolve()
    })
  })

/** For code that comes after its page: without a network it is fetched once there is one again. */
export async function fetchLater<Code>(load: () => Promise<Code>): Promise<Code> {
  for (let wait = 2000; ; wait = Math.min(2 * wait, 60_000)) {
    await whenOnline()
    try {
      return await load()
    } catch {
      await pause(wait)
    }
  }
}
