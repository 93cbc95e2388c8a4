import { emit, on } from '@/platform/events'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import type { StoredUserInfo } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { currentUserId, isTokenOf } from '@/utils/account'
import { asTrusted, readJson } from '@/platform/records'

/** Data removed directly from storage. The store of `cardMsg`, which contains people's addresses, may not be loaded to do it itself. */
const accountDataKeys = ['recommendStatus', 'cardMsg']

/**
 * Removes the previous user's data. Called at every sign-out, and when another account signs in.
 * Keeps settings of the device, the remote configuration and everything stored by user id.
 */
export function resetAccount() {
  for (const key of accountDataKeys) removeStorage(key)
  useUserStore().$patch((state) => {
    state.userInfo = null
    state.userConfig = {}
    state.IMToken = {}
    state.IMWelComeInfo = {}
    state.aliPayAccounts = []
    state.blackAgentIds = ''
    state.auctionTags = []
    state.userAuctionConfig = null
  })
  emit('accountReset')
}

on('signInEnded', resetAccount)

const readInfo = () => readJson(getStorage('userInfo'), asTrusted<StoredUserInfo>)

/** Puts the signed-in user's record into the store that pages read. */
export function showAccount(info: StoredUserInfo) {
  const user = useUserStore()
  user.updateUserId(info.userId)
  user.updateUserInfo(JSON.stringify(info))
  user.setUserConfig(info)
}

/** Applies the user's own change to the stored record, without waiting for the next request. */
export function updateAccount(change: Partial<StoredUserInfo>) {
  const known = readInfo()
  if (!known) return
  const info = { ...known, ...change }
  setStorage('userInfo', JSON.stringify(info))
  showAccount(info)
}

/**
 * Call at the start, before anything reads the account. Token, id and store are written one after another. If the app was closed in
 * between, they belong to different users. Then this removes the id, and `resumeSignIn` loads the token's owner from the server.
 */
export function checkAccount() {
  const info = readInfo()
  if (currentUserId() && (Number(info?.userId) !== currentUserId() || !isTokenOf(currentUserId()))) {
    removeStorage('userInfo')
    removeStorage('userId')
  }
  const me = currentUserId()
  if ((useUserStore().userConfig.userId ?? 0) === me) return
  resetAccount()
  if (me && info) showAccount(info)
}
