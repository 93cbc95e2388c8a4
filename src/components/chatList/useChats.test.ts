import { createPinia, setActivePinia } from 'pinia'
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { setStorage } from '@/platform/storage'
import { userApi } from '@/serve/user'
import { useSessionStore } from '@/store/session'
import { answer } from '@/test-answers'
import { useChats } from './useChats'

test('whoever has more friends than one page holds finds the chats with all of them', async () => {
  setActivePinia(createPinia())
  setStorage('token', 'token')
  setStorage('userId', 5)
  const friends = Array.from({ length: 32 }, (_, n) => ({ userId: 100 + n }))
  answer(userApi.getUserTmpFriendsList, ({ pageNumber = 1, pageSize = 30 }) => ({ userFavoriteUserListInfo: friends.slice((pageNumber - 1) * pageSize, pageNumber * pageSize) }) as object)
  useSessionStore().setSession([{ id: 'p2p-131', scene: 'p2p', to: '131', unread: 0, updateTime: 1 }])
  const scope = effectScope()
  const chats = scope.run(() => useChats('friends'))
  await chats?.refresh()
  await vi.waitFor(() => expect(chats?.rows.map(({ to }) => to)).toEqual(['131']))
  scope.stop()
})
