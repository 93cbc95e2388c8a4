/*
 * Checks the user store across restarts of the app and when a configuration arrives. Each
 * `start()` builds a new Pinia, so only device storage and `globalData` carry over between starts.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { createApp, nextTick } from 'vue'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { setCalibration } from '@/utils/clock'
import { globalData } from '@/utils/globalData'
import { persistStores } from './persist'
import { useUserStore } from './user'

/** Simulates a start of the app. */
function start() {
  const pinia = createPinia().use(persistStores)
  // Pinia holds back plugins until an app installs it, so without this line `persistStores`
  // wouldn't run.
  createApp({}).use(pinia)
  setActivePinia(pinia)
  return useUserStore()
}

beforeEach(() => ['user', 'userId', 'getServerTimeStatus'].forEach(removeStorage))

test('a start restores the stored state, with initial values for new fields', async () => {
  start().setAppKVConfig({ exchangeRate: '7.1', isShowOtherAuctionType: '0,10' })
  useUserStore().setSwiperImgUrlsWithPath('wallet', 'a.png', { popFrequency: 2 })
  await nextTick()
  // Drops one field to imitate state stored before `offerExpired` existed. The next start must
  // fill in 24.
  const { offerExpired: _, ...kept } = getStorage<Record<string, unknown>>('user') ?? {}
  setStorage('user', kept)
  // Overwritten so that the last assertion proves the start writes these values back.
  Object.assign(globalData, { exchangeRate: 1, isShowOtherAuctionType: '' })

  expect(start()).toMatchObject({
    exchangeRate: 7.1,
    offerExpired: 24,
    swiperImgUrlsWithPath: { wallet: { 'a.png': { popFrequency: 2 } }, tabHome: {} },
  })
  expect(globalData).toMatchObject({ exchangeRate: 7.1, isShowOtherAuctionType: '0,10' })
})

test('a configuration that disables a feature resets the setting of the user', () => {
  const store = start()
  setCalibration(true)
  store.setIsAutoAlarmToAuction(true)
  // The flags arrive as text, and the string 'false' is truthy in JavaScript.
  store.setAppKVConfig({ isCanSetSeverTime: 'false', isShowAutoAlarmToAuction: 'false' })
  expect([store.isAutoAlarmToAuction, globalData.isGetServerTime, getStorage('getServerTimeStatus')]).toEqual([false, false, undefined])
})
