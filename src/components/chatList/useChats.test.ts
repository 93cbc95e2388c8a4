/*
 * Runs `useChats` on real Pinia stores, each test with a fresh instance. The composable sets up
 * watchers and computed values outside a component, so it is called in an effect scope, which the
 * test stops at its end.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { setStorage } from '@/platform/storage'
import { userApi } from '@/serve/user'
import { showAccount } from '@/services/account'
import { useSessionStore } from '@/store/session'
import { useTeamSessionStore } from '@/store/teamSession'
import { answer } from '@/test-answers'
import { useChats } from './useChats'

function signIn(userId = 5) {
  setStorage('token', 'token')
  setStorage('userId', userId)
  showAccount({ userId })
}

test('a list that was opened while signed out shows the chats after the sign-in', () => {
  setActivePinia(createPinia())
  const scope = effectScope()
  // Both lists are created before the sign-in, while the account is still unknown. The last
  // expectation holds only if these same instances switch to the new account by themselves.
  const chats = scope.run(() => [useChats('all'), useChats('groups')])
  const shown = () => chats?.map(({ rows }) => rows.map(({ id }) => id))
  expect(shown()).toEqual([[], []])
  signIn()
  const kept = { unread: 0, updateTime: 1 }
  useSessionStore().setSession([{ ...kept, id: 'p2p-6', scene: 'p2p', to: '6' }])
  useTeamSessionStore().setSession([{ ...kept, id: 'team-7', scene: 'team', to: '7' }])
  expect(shown()).toEqual([['p2p-6'], ['team-7']])
  scope.stop()
})

test('the chats of friends include friends from later pages', async () => {
  setActivePinia(createPinia())
  signIn()
  // The ids run from 100 to 131. With the answer's default page size of 30, friend 131 is on the
  // second page, so the chat appears only when later pages are loaded too.
  const friends = Array.from({ length: 32 }, (_, n) => ({ userId: 100 + n }))
  answer(
    userApi.getUserTmpFriendsList,
    ({ pageNumber = 1, pageSize = 30 }) =>
      ({ userFavoriteUserListInfo: friends.slice((pageNumber - 1) * pageSize, pageNumber * pageSize) }) as object,
  )
  useSessionStore().setSession([{ id: 'p2p-131', scene: 'p2p', to: '131', unread: 0, updateTime: 1 }])
  const scope = effectScope()
  const chats = scope.run(() => useChats('friends'))
  await chats?.refresh()
  await vi.waitFor(() => expect(chats?.rows.map(({ to }) => to)).toEqual(['131']))
  scope.stop()
})
