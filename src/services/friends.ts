import { shallowRef } from 'vue'
import { on } from '@/platform/events'
import { dataOf } from '@/serve/operation'
import { userApi } from '@/serve/user'
import { useSessionStore } from '@/store/session'
import { isSignedIn, ownKey } from '@/utils/account'
import { createPlainSwitch } from './createSwitch'

const pageSize = 30

/** Whether anybody has said who the user's friends are; nothing before the first answer. */
export const areFriendsKnown = shallowRef<boolean>()
on('accountReset', () => (areFriendsKnown.value = undefined))

/** A list that was asked for before says nothing about it. */
let changes = 0

/** All of the user's favourite contacts: a chat with one who is missing here would be missing among friends' chats. */
export async function learnFriends(): Promise<void> {
  if (!isSignedIn()) return
  const me = ownKey()
  const asked = changes
  const store = useSessionStore()
  const seen = new Set<string>()
  for (let pageNumber = 1; ; pageNumber++) {
    const reply = await userApi.getUserTmpFriendsList({ pageNumber, pageSize })
    if (ownKey() !== me) return
    if (changes !== asked) return learnFriends()
    areFriendsKnown.value = reply?.resultCode === 200
    const friends = dataOf(reply)?.userFavoriteUserListInfo ?? []
    const isNew = friends.some(({ userId }) => !seen.has(String(userId)))
    for (const { userId } of friends) seen.add(String(userId))
    store.setFriendsList(friends)
    if (isNew && friends.length === pageSize) continue
    // Those whom another phone has taken out. Without a reply nobody can say.
    if (reply?.resultCode === 200)
      store.deleteFriendsList(Object.values(store.IMFriendsList).filter(({ userId }) => !seen.has(String(userId))))
    return
  }
}

const befriend = createPlainSwitch((toUserId, isFriend) =>
  isFriend ? userApi.setUserTmpFriends({ toUserId }) : userApi.deleteUserTmpFriends({ toUserId }),
)

/** Puts somebody among the user's favourite contacts, or takes them out. */
export async function switchFriend(userId: number, isFriend: boolean) {
  const state = await befriend(userId, isFriend)
  if (!state) return
  changes += 1
  const store = useSessionStore()
  if (state.isOn) store.setFriendsList([{ userId }])
  else store.deleteFriendsList([{ userId }])
}
