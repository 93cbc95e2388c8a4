import { getStorage, setStorage } from '@/platform/storage'
import { globalData } from './globalData'

const switchKey = 'getServerTimeStatus'

/** What to add to the device's clock, in ms: nothing until the user switched calibration on. */
export const getTimeOffset = (): number => (globalData.isGetServerTime ? globalData.serverTimeOffset : 0)

/** How far the device's clock is off, in ms, whether calibration is on or not. */
export const getMeasuredTimeOffset = (): number => globalData.serverTimeOffset

/** The present moment in ms, for every comparison with a time that came from the server. */
export const serverNow = (): number => Date.now() + getTimeOffset()

/** The server's present moment in ms as far as it is known, for what is sent there. What the user sees goes by `serverNow()`. */
export const measuredNow = (): number => Date.now() + getMeasuredTimeOffset()

/** The user's switch; it outlasts the run. */
export function setCalibration(on: boolean) {
  setStorage(switchKey, on)
  globalData.isGetServerTime = on
}

export function restoreCalibration() {
  globalData.isGetServerTime = getStorage<boolean>(switchKey) === true
}
