import type { Page } from 'playwright-core'
import { accounts, createToken } from '../sandbox/accounts'
import type { flushStorage as FlushStorage, setStorage as SetStorage } from '../src/platform/storage'

declare global {
  var setStorage: typeof SetStorage
  var flushStorage: typeof FlushStorage
}

/** Runs before the app: stores the sign-in as soon as `setStorage` exists, before the app reads it. */
function storeAtStart(signInData: Record<string, unknown>) {
  Object.defineProperty(globalThis, 'setStorage', {
    configurable: true,
    set(setStorage: typeof SetStorage) {
      Object.defineProperty(globalThis, 'setStorage', { value: setStorage, writable: true })
      for (const [key, value] of Object.entries(signInData)) setStorage(key, value)
    },
  })
}

/** Signs a phone in as a user of the sandbox: stores the same data as the sign-in page, then reloads the app. */
export async function signIn(page: Page, userId: number) {
  const account = accounts.get(userId)
  if (!account) throw new Error(`The sandbox's seed has no user ${userId}`)
  await page.waitForFunction(() => 'setStorage' in globalThis)
  const storedSignIn = await page.evaluate(async (token) => {
    const ask = async (path: string, method: string) => (await (await fetch(path, { method, headers: { token } })).json()).data
    const [user, im] = await Promise.all([ask('/api/v1/user/info', 'GET'), ask('/api/v2/user/getImToken', 'POST')])
    const userInfo = JSON.stringify(user)
    const signedIn = {
      token,
      refreshToken: token,
      IMToken: JSON.stringify(im.info),
      userInfo,
      userId: user.userId,
      curUserId: user.userId,
      user: { userId: user.userId, userInfo, userConfig: user },
    }
    for (const [key, value] of Object.entries(signedIn)) setStorage(key, value)
    return signedIn
  }, createToken(account))
  // The running app may overwrite this data with its own state, so it is stored again after the reload.
  const startScript = await page.addInitScript(storeAtStart, storedSignIn)
  await page.reload()
  await page.waitForFunction(() => 'flushStorage' in globalThis)
  await page.evaluate(() => flushStorage())
  await startScript.dispose()
}
