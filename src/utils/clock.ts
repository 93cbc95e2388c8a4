import { globalData } from './globalData'

/** The server's time in ms, for every comparison with a time that came from it. */
export const serverNow = (): number => Date.now() + globalData.serverTimeOffset
