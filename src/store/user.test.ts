import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { createApp, nextTick } from 'vue'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { setCalibration } from '@/utils/clock'
import { globalData } from '@/utils/globalData'
import { resetAccount } from './account'
import { persistStores } from './persist'
import { useUserStore } from './user'

/** As after a start of the app. */
function start() {
  const pinia = createPinia().use(persistStores)
  createApp({}).use(pinia)
  setActivePinia(pinia)
  return useUserStore()
}

beforeEach(() => ['user', 'userId', 'getServerTimeStatus'].forEach(removeStorage))

test('a start finds what the last run left, with first values for what is new', async () => {
  start().setAppKVConfig({ exchangeRate: '7.1', isShowOtherAuctionType: '0,10' })
  useUserStore().setSwiperImgUrlsWithPath('wallet', 'a.png', { popFrequency: 2 })
  await nextTick()
  const { offerExpired: _, ...kept } = getStorage<Record<string, unknown>>('user') ?? {}
  setStorage('user', kept)
  Object.assign(globalData, { exchangeRate: 1, isShowOtherAuctionType: '' })

  expect(start()).toMatchObject({ exchangeRate: 7.1, offerExpired: 24, swiperImgUrlsWithPath: { wallet: { 'a.png': { popFrequency: 2 } }, tabHome: {} } })
  expect(globalData).toMatchObject({ exchangeRate: 7.1, isShowOtherAuctionType: '0,10' })
})

test('a configuration that withdraws a feature turns off what users had switched on', () => {
  const store = start()
  setCalibration(true)
  store.setIsAutoAlarmToAuction(true)
  store.setAppKVConfig({ isCanSetSeverTime: 'false', isShowAutoAlarmToAuction: 'false' })
  expect([store.isAutoAlarmToAuction, globalData.isGetServerTime, getStorage('getServerTimeStatus')]).toEqual([false, false, undefined])
})

test('memories wait for the person they belong to, and nothing else outlasts an account', () => {
  const store = start()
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
