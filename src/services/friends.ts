import { shallowRef } from 'vue'
import { on } from '@/platform/events'
import { dataOf } from '@/serve/operation'
import { userApi } from '@/serve/user'
import { useSessionStore } from '@/store/session'
import { isSignedIn, accountKey } from '@/utils/account'
import { createPlainSwitch } from './createSwitch'

const pageSize = 30

/** True once the user's friends are loaded, false after a failure, undefined before the first response. */
export const areFriendsKnown = shallowRef<boolean>()
on('accountReset', () => (areFriendsKnown.value = undefined))

/** Counts the user's changes: a list requested before a change is outdated. */
let changes = 0

/** Loads all of the user's favourite contacts. All are needed, because the store uses them to filter the friends' chats. */
export async function loadFriends(): Promise<void> {
  if (!isSignedIn()) return
  const me = accountKey()
  const changesAtStart = changes
  const store = useSessionStore()
  const seen = new Set<string>()
  for (let pageNumber = 1; ; pageNumber++) {
    const reply = await userApi.getUserTmpFriendsList({ pageNumber, pageSize })
    if (accountKey() !== me) return
    if (changes !== changesAtStart) return loadFriends()
    areFriendsKnown.value = reply?.resultCode === 200
    const friends = dataOf(reply)?.userFavoriteUserListInfo ?? []
    const isNew = friends.some(({ userId }) => !seen.has(String(userId)))
    for (const { userId } of friends) seen.add(String(userId))
    store.setFriendsList(friends)
    if (isNew && friends.length === pageSize) continue
    // Remove contacts that were removed on another phone. After a failure, none are removed.
    if (reply?.resultCode === 200)
      store.deleteFriendsList(Object.values(store.IMFriendsList).filter(({ userId }) => !seen.has(String(userId))))
    return
  }
}

const sendFriendChange = createPlainSwitch((toUserId, isFriend) =>
  isFriend ? userApi.setUserTmpFriends({ toUserId }) : userApi.deleteUserTmpFriends({ toUserId }),
)

/** Adds a user to the favourite contacts, or removes them. */
export async function switchFriend(userId: number, isFriend: boolean) {
  const state = await sendFriendChange(userId, isFriend)
  if (!state) return
  changes += 1
  const store = useSessionStore()
  if (state.isOn) store.setFriendsList([{ userId }])
  else store.deleteFriendsList([{ userId }])
}
