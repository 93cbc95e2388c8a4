import { confirm, hideLoading, showLoading, toast } from './dialogs'
import { MissingCode } from './files'
import { runningRequests } from './http'
import { restartHere } from './pages/address'
import { isOnline, onNetworkChange, whenIdle } from './system'

// What nobody waits for leaves the way to what the user looks at, and tells nobody when it does not come.

const pause = (ms: number) => new Promise<void>((resolve) => void setTimeout(resolve, ms))

const isWaitedFor = () =>
  runningRequests() > 0 || [...document.querySelectorAll('img')].some(({ complete, loading }) => !complete && loading !== 'lazy')

/** Resolves once the present state is on the screen: what stands further down can be asked for then. */
export const whenPainted = () =>
  new Promise<void>((resolve) => void requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(resolve))))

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

let isAsking = false
/** What nobody asked for says it once: whoever goes on without it is left alone. */
let hasOffered = false

/** Never by itself: what somebody has typed would be lost. */
async function offerRestart() {
  if (isAsking) return
  isAsking = true
  const content = '更新后才能继续。未保存的内容会丢失。'
  if (await confirm({ title: '有新版本', content, confirmText: '立即更新', cancelText: '稍后' })) await restartHere()
  isAsking = false
}

const isTakenAway = (error: unknown) => error instanceof MissingCode && error.needsRestart

/** For code that a tap asks for. Nothing when it did not come: the user has been told. */
export async function fetchNow<Code>(load: () => Promise<Code>): Promise<Code | undefined> {
  showLoading()
  try {
    return await load()
  } catch (error) {
    if (isTakenAway(error)) void offerRestart()
    else toast('没有打开，请检查网络后重试')
    return undefined
  } finally {
    hideLoading()
  }
}

/** For code that comes after its page: without a network it is fetched once there is one again. */
export async function fetchLater<Code>(load: () => Promise<Code>): Promise<Code> {
  for (let wait = 2000; ; wait = Math.min(2 * wait, 60_000)) {
    await whenOnline()
    try {
      return await load()
    } catch (error) {
      if (isTakenAway(error) && !hasOffered) {
        hasOffered = true
        void offerRestart()
      }
      await pause(wait)
    }
  }
}
