import { getStorage, rereadStorage, setStorage, signInKey } from '@/platform/storage'
import { isUnanswered } from '@/serve/operation'
import { userApi } from '@/serve/user'
import type { Sender } from '@/serve/request'
import { sleep } from '@/utils/timing'

const day = 86_400_000

async function fetchTokens(): Promise<boolean | undefined> {
  const sent = getStorage<string>('refreshToken')
  if (!sent) return false
  const ask = () => userApi.refreshToken({ token: sent })
  let reply = await ask()
  // With the answer the new tokens would be lost, and the old ones may not hold any more.
  if (isUnanswered(reply)) reply = await ask()
  if (isUnanswered(reply)) return undefined
  // Somebody else may have signed in since.
  if (reply?.resultCode !== 200 || !reply.data || getStorage('refreshToken') !== sent) return false
  setStorage('token', reply.data.token)
  setStorage('refreshToken', reply.data.refreshToken)
  setStorage('lastRefreshed', Date.now())
  return true
}

let running: Promise<boolean | undefined> | undefined

/** Once for all who need them. */
const renewTokens = () => (running ??= fetchTokens().finally(() => (running = undefined)))

/** Another tab may have renewed them. A disk that hangs holds nobody up. */
const readTokens = () => Promise.race([rereadStorage(['token', 'refreshToken', 'lastRefreshed']), sleep(2000)])

/** For a token that was refused. True when there is a newer one; nothing while nobody can say. */
export async function replaceToken({ token, signIn }: Sender): Promise<boolean | undefined> {
  await readTokens()
  if (getStorage(signInKey) !== signIn) return false
  return getStorage('token') !== token || renewTokens()
}

const isDue = () => Date.now() - (Number(getStorage('lastRefreshed')) || 0) >= day

/** Keeps the user signed in: fetches new tokens once a day. */
export async function setupTokenRefresher() {
  if (isDue()) await readTokens()
  if (isDue()) await renewTokens()
}
