import { getStorage, setStorage } from '@/platform/storage'
import { globalData } from './globalData'

const switchKey = 'getServerTimeStatus'

/** Milliseconds to add to the device's clock. 0 unless the user has switched calibration on. */
export const getTimeOffset = (): number => (globalData.isGetServerTime ? globalData.serverTimeOffset : 0)

/** Server clock minus device clock in ms, also while calibration is off. */
export const getMeasuredTimeOffset = (): number => globalData.serverTimeOffset

/** The current time in ms, for every comparison with a server time. Corrected only if the user has switched calibration on. */
export const serverNow = (): number => Date.now() + getTimeOffset()

/** The server's current time in ms, even without calibration. For timestamps in requests; use `serverNow()` for what the user sees. */
export const measuredNow = (): number => Date.now() + getMeasuredTimeOffset()

/** Sets and stores the user's choice. */
export function setCalibration(on: boolean) {
  setStorage(switchKey, on)
  globalData.isGetServerTime = on
}

export function restoreCalibration() {
  globalData.isGetServerTime = getStorage<boolean>(switchKey) === true
}
