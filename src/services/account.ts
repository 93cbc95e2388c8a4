import { emit, on } from '@/platform/events'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import type { StoredUserInfo } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { currentUserId, isTokenOf } from '@/utils/account'
import { asTrusted, readJson } from '@/platform/records'

/** Recommendations are the person's choice; cards of chats hold other people's addresses, also while no page has read them. */
const ownKeys = ['recommendStatus', 'cardMsg']

/**
 * Leaves nothing of the earlier person: at every end of a sign-in, and when another account signs in.
 * Settings of the device, the remote configuration and memories kept by user id stay.
 */
export function resetAccount() {
  for (const key of ownKeys) removeStorage(key)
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

/** Hands the signed-in person to the pages. */
export function showAccount(info: StoredUserInfo) {
  const user = useUserStore()
  user.updateUserId(info.userId)
  user.updateUserInfo(JSON.stringify(info))
  user.setUserConfig(info)
}

/** For what the user has just changed: every page knows it, whatever becomes of the next request. */
export function updateAccount(change: Partial<StoredUserInfo>) {
  const known = readInfo()
  if (!known) return
  const info = { ...known, ...change }
  setStorage('userInfo', JSON.stringify(info))
  showAccount(info)
}

/**
 * For a start, before anybody trusts them: token, id and store are written one after another, and may speak of different
 * people. Whose the token is then says the server, which the shell asks.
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
