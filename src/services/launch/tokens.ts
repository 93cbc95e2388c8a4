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
  // Retry at once: the server may have issued new tokens, after which the old ones soon stop working.
  if (isUnanswered(reply)) reply = await ask()
  if (isUnanswered(reply)) return undefined
  // The account may have changed during the request.
  if (reply?.resultCode !== 200 || !reply.data || getStorage('refreshToken') !== sent) return false
  setStorage('token', reply.data.token)
  setStorage('refreshToken', reply.data.refreshToken)
  setStorage('lastRefreshed', Date.now())
  return true
}

let renewal: Promise<boolean | undefined> | undefined

/** Shares one request between all callers. */
const renewTokens = () => (renewal ??= fetchTokens().finally(() => (renewal = undefined)))

/** Loads tokens that another tab may have renewed. Gives up after 2 s if the storage doesn't respond. */
const readTokens = () => Promise.race([rereadStorage(['token', 'refreshToken', 'lastRefreshed']), sleep(2000)])

/** Call after the server has rejected a token. Returns true when there is a newer one, and undefined when unknown. */
export async function replaceToken({ token, signIn }: Sender): Promise<boolean | undefined> {
  await readTokens()
  if (getStorage(signInKey) !== signIn) return false
  return getStorage('token') !== token || renewTokens()
}

const isDue = () => Date.now() - (Number(getStorage('lastRefreshed')) || 0) >= day

/** Renews the tokens once a day, so that the user stays signed in. */
export async function setupTokenRefresher() {
  if (isDue()) await readTokens()
  if (isDue()) await renewTokens()
}
