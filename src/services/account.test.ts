import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { setStorage } from '@/platform/storage'
import { useUserStore } from '@/store/user'
import { resetAccount } from './account'

test('memories wait for the person they belong to, and nothing else outlasts an account', () => {
  setActivePinia(createPinia())
  const store = useUserStore()
  setStorage('userId', 1)
  store.setAlarmIds(5, 'event')
  for (let userId = 1; userId <= 21; userId++) store.setRecentGiftCardsUsers({ userId })
  store.setRecentGiftCardsUsers({ userId: '20', nickName: '老王' })
  store.setUserConfig({ userId: 1 })
  store.setIMToken({ accid: '1', token: 'secret' })
  store.setBlackAgentIds('3,4')
  store.setAgreeQuote(true)

  resetAccount()
  setStorage('userId', 2)
  store.delAlarmIds(5)
  expect(store).toMatchObject({ userConfig: {}, IMToken: {}, blackAgentIds: '', hasAgreeQuote: true, alarmIds: { 1: { 5: 'event' } } })
  const recipients = store.recentGiftCardsUsers[1] ?? []
  expect([recipients.length, recipients[0]?.userId, recipients[1], recipients.at(-1)?.userId]).toEqual([20, 21, { userId: '20', nickName: '老王' }, 2])
})
