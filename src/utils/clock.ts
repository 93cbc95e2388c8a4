import { globalData } from './globalData'

/** What to add to the device's clock, in ms: nothing until the user switched calibration on. */
export const getTimeOffset = (): number => (globalData.isGetServerTime ? globalData.serverTimeOffset : 0)

/** The present moment in ms, for every comparison with a time that came from the server. */
export const serverNow = (): number => Date.now() + getTimeOffset()
