import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { setStorage } from '@/platform/storage'
import { userApi } from '@/serve/user'
import { useSessionStore } from '@/store/session'
import { answer, hold, noReply } from '@/test-answers'
import { learnFriends, switchFriend } from './friends'

const list = (...ids: number[]) => ({ userFavoriteUserListInfo: ids.map((userId) => ({ userId })) })
const known = () => Object.keys(useSessionStore().IMFriendsList)

beforeEach(() => {
  setActivePinia(createPinia())
  setStorage('token', 'token')
  setStorage('userId', 1)
  useSessionStore().setFriendsList([{ userId: 5 }, { userId: 6 }])
})

test('whom another phone has taken out is no friend any more, unless nobody can say', async () => {
  answer(userApi.getUserTmpFriendsList, noReply)
  await learnFriends()
  expect(known()).toEqual(['5', '6'])
  answer(userApi.getUserTmpFriendsList, list(6, 7))
  await learnFriends()
  expect(known()).toEqual(['6', '7'])
})

test('a list that was asked for before a change says nothing about it', async () => {
  const lists = hold(userApi.getUserTmpFriendsList)
  answer(userApi.deleteUserTmpFriends)
  const learning = learnFriends()
  await switchFriend(5, false)
  await lists.release(list(5, 6))
  await lists.release(list(6))
  await learning
  expect(known()).toEqual(['6'])
})
