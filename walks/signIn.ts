import type { Page } from 'playwright-core'
import { accounts, createToken } from '../sandbox/accounts'
import type { flushStorage as FlushStorage, setStorage as SetStorage } from '../src/platform/storage'

declare global {
  var setStorage: typeof SetStorage
  var flushStorage: typeof FlushStorage
}

/** Signs a phone in as a user of the sandbox's seed: stores what the sign-in page leaves behind, and opens the app anew. */
export async function signIn(page: Page, userId: number) {
  const account = accounts.get(userId)
  if (!account) throw new Error(`The sandbox's seed has no user ${userId}`)
  await page.waitForFunction(() => 'setStorage' in globalThis)
  await page.evaluate(async (token) => {
    const ask = async (path: string, method: string) => (await (await fetch(path, { method, headers: { token } })).json()).data
    const [user, im] = await Promise.all([ask('/api/v1/user/info', 'GET'), ask('/api/v2/user/getImToken', 'POST')])
    const userInfo = JSON.stringify(user)
    const left = {
      token,
      refreshToken: token,
      IMToken: JSON.stringify(im.info),
      userInfo,
      userId: user.userId,
      curUserId: user.userId,
      user: { userId: user.userId, userInfo, userConfig: user },
    }
    for (const [key, value] of Object.entries(left)) setStorage(key, value)
    await flushStorage()
  }, createToken(account))
  await page.reload()
}
