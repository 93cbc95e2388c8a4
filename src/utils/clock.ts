import { getStorage, setStorage } from '@/platform/storage'
import { globalData } from './globalData'

const switchKey = 'getServerTimeStatus'

/** Milliseconds to add to the device's clock. 0 unless the user has switched calibration on. */
export const getTimeOffset = (): number => (globalData.isGetServerTime ? globalData.serverTimeOffset : 0)

/** Server clock minus device clock in ms, also while calibration is off. */
export const getMeasuredTimeOffset = (): number => globalData.serverTimeOffset

/** The current time in ms. Use it for every comparison with a server time. */
export const serverNow = (): number => Date.now() + getTimeOffset()

/** The server's time in ms as last measured, for timestamps in requests. Use `serverNow()` for times that the user sees. */
export const measuredNow = (): number => Date.now() + getMeasuredTimeOffset()

/** Sets and stores the user's choice. */
export function setCalibration(on: boolean) {
  setStorage(switchKey, on)
  globalData.isGetServerTime = on
}

export function restoreCalibration() {
  globalData.isGetServerTime = getStorage<boolean>(switchKey) === true
}
