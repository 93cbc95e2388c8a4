/*
 * Checks how `loadFriends` reconciles the stored contacts with the backend's list, and that a
 * change made during loading outdates that list.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { setStorage } from '@/platform/storage'
import { userApi } from '@/serve/user'
import { useSessionStore } from '@/store/session'
import { answer, hold, noReply } from '@/test-answers'
import { loadFriends, switchFriend } from './friends'

const list = (...ids: number[]) => ({ userFavoriteUserListInfo: ids.map((userId) => ({ userId })) })
const known = () => Object.keys(useSessionStore().IMFriendsList)

beforeEach(() => {
  setActivePinia(createPinia())
  // `loadFriends` returns at once when nobody is signed in.
  setStorage('token', 'token')
  setStorage('userId', 1)
  useSessionStore().setFriendsList([{ userId: 5 }, { userId: 6 }])
})

test('removes friends that another phone has removed, but none after a failure', async () => {
  answer(userApi.getUserTmpFriendsList, noReply)
  await loadFriends()
  expect(known()).toEqual(['5', '6'])
  // Two entries are fewer than a page of 30, so loading ends here, and 5, which wasn't seen, is
  // removed.
  answer(userApi.getUserTmpFriendsList, list(6, 7))
  await loadFriends()
  expect(known()).toEqual(['6', '7'])
})

test('ignores a list that was requested before a change', async () => {
  const lists = hold(userApi.getUserTmpFriendsList)
  answer(userApi.deleteUserTmpFriends)
  const learning = loadFriends()
  await switchFriend(5, false)
  // Still contains 5. `switchFriend` has raised the change counter, so this list is dropped and
  // loading restarts with a second request.
  await lists.release(list(5, 6))
  await lists.release(list(6))
  await learning
  expect(known()).toEqual(['6'])
})
