/*
 * Checks what survives a change of account and how a start repairs mismatched data. Both tests
 * combine a fresh Pinia store with the shared storage. The first fills the store as user 1, resets
 * it and goes on as user 2; the second stores a matching token, id and record for user 7, lets a
 * row disturb them, then reads what `checkAccount` leaves.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { removeStorage, setStorage } from '@/platform/storage'
import { useUserStore } from '@/store/user'
import { storeTokenOwner, currentUserId } from '@/utils/account'
import { checkAccount, resetAccount, showAccount } from './account'

test('a reset keeps data stored by user id and removes the rest of the account', () => {
  setActivePinia(createPinia())
  const store = useUserStore()
  setStorage('userId', 1)
  store.setAlarmIds(5, 'event')
  for (let userId = 1; userId <= 21; userId++) store.setRecentGiftCardsUsers({ userId })
  // The string '20' replaces the number 20 in place, at index 1 behind 21. User 1, the oldest of
  // 21, has dropped out.
  store.setRecentGiftCardsUsers({ userId: '20', nickName: '老王' })
  store.setUserConfig({ userId: 1 })
  store.setIMToken({ accid: '1', token: 'secret' })
  store.setBlackAgentIds('3,4')
  store.setAgreeQuote(true)

  resetAccount()
  setStorage('userId', 2)
  // Runs as user 2, so user 1's alarm for 5 must stay.
  store.delAlarmIds(5)
  expect(store).toMatchObject({ userConfig: {}, IMToken: {}, blackAgentIds: '', hasAgreeQuote: true, alarmIds: { 1: { 5: 'event' } } })
  const recipients = store.recentGiftCardsUsers[1] ?? []
  expect([recipients.length, recipients[0]?.userId, recipients[1], recipients.at(-1)?.userId]).toEqual([
    20,
    21,
    { userId: '20', nickName: '老王' },
    2,
  ])
})

test.each([
  ['token, id and store match', () => undefined, { me: 7, shown: 7, hidden: '3' }],
  ['the store belongs to another account', () => showAccount({ userId: 8 }), { me: 7, shown: 7, hidden: '' }],
  [
    'the token belongs to another account',
    () => (removeStorage('token'), setStorage('token', 'of 8')),
    { me: 0, shown: undefined, hidden: '' },
  ],
  ['the id belongs to another account', () => setStorage('userId', 8), { me: 0, shown: undefined, hidden: '' }],
  ['nobody is signed in', () => removeStorage('token'), { me: 0, shown: undefined, hidden: '' }],
])('a start in which %s', (_, mix, { me, shown, hidden }) => {
  setActivePinia(createPinia())
  const store = useUserStore()
  setStorage('token', 'of 7')
  setStorage('userInfo', JSON.stringify({ userId: 7 }))
  storeTokenOwner(7)
  showAccount({ userId: 7 })
  // Serves as a trace of `resetAccount`, which empties it: '3' survives only when everything
  // matches.
  store.setBlackAgentIds('3')
  mix()
  checkAccount()
  expect([currentUserId(), store.userConfig.userId, store.blackAgentIds]).toEqual([me, shown, hidden])
})
