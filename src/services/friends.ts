import { shallowRef } from 'vue'
import { dataOf } from '@/serve/operation'
import { userApi } from '@/serve/user'
import { useSessionStore } from '@/store/session'
import { isSignedIn, ownKey } from '@/utils/account'

const pageSize = 30

/** Whose friends were asked for last, and whether anybody has said who they are. */
export const friendsRead = shallowRef<{ account: string; isKnown: boolean }>()

/** All of the user's favourite contacts: a chat with one who is missing here would be missing among friends' chats. */
export async function learnFriends(): Promise<void> {
  if (!isSignedIn()) return
  const me = ownKey()
  const seen = new Set<string>()
  for (let pageNumber = 1; ; pageNumber++) {
    const reply = await userApi.getUserTmpFriendsList({ pageNumber, pageSize })
    const friends = dataOf(reply)?.userFavoriteUserListInfo ?? []
    friendsRead.value = { account: me, isKnown: reply?.resultCode === 200 }
    if (ownKey() !== me || friends.every(({ userId }) => seen.has(String(userId)))) return
    for (const { userId } of friends) seen.add(String(userId))
    useSessionStore().setFriendsList(friends)
    if (friends.length < pageSize) return
  }
}
