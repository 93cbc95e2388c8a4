import { getStorage, setStorage } from '@/platform/storage'
import { userApi } from '@/serve/user'
import { createSingleFlight } from '@/utils/timing'

const day = 86_400_000

/** Keeps the user signed in: fetches new tokens once a day. */
export const setupTokenRefresher = createSingleFlight(async () => {
  const sent = getStorage<string>('refreshToken')
  if (!sent || Date.now() - (Number(getStorage('lastRefreshed')) || 0) < day) return
  const reply = await userApi.refreshToken({ token: sent })
  // Somebody else may have signed in since.
  if (reply?.resultCode !== 200 || !reply.data || getStorage('refreshToken') !== sent) return
  setStorage('token', reply.data.token)
  setStorage('refreshToken', reply.data.refreshToken)
  setStorage('lastRefreshed', Date.now())
})
