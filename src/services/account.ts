import { emit, on } from '@/platform/events'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import type { StoredUserInfo } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { currentUserId, isTokenOf } from '@/utils/account'
import { asTrusted, readJson } from '@/platform/records'

/** Stored data of the account. `cardMsg` contains other people's addresses, and is stored even while no page has loaded its store. */
const accountDataKeys = ['recommendStatus', 'cardMsg']

/**
 * Removes the previous person's data: at every sign-out, and when another account signs in.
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
 * Call at the start, before anything reads the account. Token, id and store are written one after another, so they may belong to
 * different people. In that case the id is removed, and `resumeSignIn` asks the server whose token it is.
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
