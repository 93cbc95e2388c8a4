import { shallowRef } from 'vue'
import { on } from '@/platform/events'
import { dataOf } from '@/serve/operation'
import { userApi } from '@/serve/user'
import { useSessionStore } from '@/store/session'
import { isSignedIn, ownKey } from '@/utils/account'

const pageSize = 30

/** Whether anybody has said who the user's friends are; nothing before the first answer. */
export const areFriendsKnown = shallowRef<boolean>()
on('accountReset', () => (areFriendsKnown.value = undefined))

/** All of the user's favourite contacts: a chat with one who is missing here would be missing among friends' chats. */
export async function learnFriends(): Promise<void> {
  if (!isSignedIn()) return
  const me = ownKey()
  const seen = new Set<string>()
  for (let pageNumber = 1; ; pageNumber++) {
    const reply = await userApi.getUserTmpFriendsList({ pageNumber, pageSize })
    if (ownKey() !== me) return
    areFriendsKnown.value = reply?.resultCode === 200
    const friends = dataOf(reply)?.userFavoriteUserListInfo ?? []
    if (friends.every(({ userId }) => seen.has(String(userId)))) return
    for (const { userId } of friends) seen.add(String(userId))
    useSessionStore().setFriendsList(friends)
    if (friends.length < pageSize) return
  }
}
