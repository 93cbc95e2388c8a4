import { confirm, hideLoading, showLoading, toast } from './dialogs'
import { MissingCode } from './codeFiles'
import { runningRequests } from './http'
import { restartHere } from './pages/address'
import { isOnline, onNetworkChange, whenIdle } from './system'

// Background downloads yield to requests that the user is waiting for, and fail silently.

const pause = (ms: number) => new Promise<void>((resolve) => void setTimeout(resolve, ms))

const isLoading = () =>
  runningRequests() > 0 || [...document.querySelectorAll('img')].some(({ complete, loading }) => !complete && loading !== 'lazy')

/** Resolves when the current state is on the screen. */
export const whenPainted = () =>
  new Promise<void>((resolve) => void requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(resolve))))

/** Resolves when no request or picture is loading, or after 3 s on a slow network. */
export async function whenNetworkIdle() {
  const deadline = performance.now() + 3000
  // Requires three idle checks in a row, because one response often triggers the next request.
  for (let idleChecks = 0; idleChecks < 3 && performance.now() < deadline; idleChecks = isLoading() ? 0 : idleChecks + 1) await pause(150)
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
/** Background downloads offer a restart only once. */
let hasOfferedRestart = false

/** Asks before restarting, because typed text would be lost. */
async function offerRestart() {
  if (isAsking) return
  isAsking = true
  const content = '更新后才能继续。未保存的内容会丢失。'
  if (await confirm({ title: '有新版本', content, confirmText: '立即更新', cancelText: '稍后' })) await restartHere()
  isAsking = false
}

const needsRestart = (error: unknown) => error instanceof MissingCode && error.needsRestart

/** Loads code that a tap needs, with a loading indicator. On failure tells the user and resolves with nothing. */
export async function fetchNow<Code>(load: () => Promise<Code>): Promise<Code | undefined> {
  showLoading()
  try {
    return await load()
  } catch (error) {
    if (needsRestart(error)) void offerRestart()
    else toast('没有打开，请检查网络后重试')
    return undefined
  } finally {
    hideLoading()
  }
}

/** Loads code in the background. Retries until it succeeds, and waits for the network while offline. */
export async function fetchLater<Code>(load: () => Promise<Code>): Promise<Code> {
  for (let wait = 2000; ; wait = Math.min(2 * wait, 60_000)) {
    await whenOnline()
    try {
      return await load()
    } catch (error) {
      if (needsRestart(error) && !hasOfferedRestart) {
        hasOfferedRestart = true
        void offerRestart()
      }
      await pause(wait)
    }
  }
}
