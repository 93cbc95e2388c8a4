/*
 * Feeds getServerOffset made-up samples and compares the offset in globalData and in the user
 * store. Both start at 7, so a remaining 7 shows that the sample was ignored.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { setCalibration, getTimeOffset } from '@/utils/clock'
import { globalData } from '@/utils/globalData'
import { getServerOffset } from './serverDate'
import { useUserStore } from '@/store/user'

/**
 * With 800 ms, the midpoint is 1000 + 400 = 1400, and 91,400 - 1400 gives the expected 90,000.
 */
const sample = (duration: number, serverDate: number) => async () => ({ requestDate: 1000, responseDate: 1000 + duration, serverDate })

test.each([
  ['half of the duration is subtracted', sample(800, 91_400), 90_000],
  ['a reply without a time', sample(800, 0), 7],
  ['a response that is too slow', sample(5001, 91_400), 7],
  ['no reply', () => Promise.reject(new Error('请求失败: timeout')), 7],
])('%s', async (_, fetchSample, offset) => {
  setActivePinia(createPinia())
  globalData.serverTimeOffset = 7
  useUserStore().setServerOffset(7)
  await getServerOffset({ fetchSample })
  expect([globalData.serverTimeOffset, useUserStore().serverOffset]).toEqual([offset, offset])
  setCalibration(false)
  expect(getTimeOffset()).toBe(0)
  setCalibration(true)
  expect(getTimeOffset()).toBe(offset)
})
