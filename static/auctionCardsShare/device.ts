import { appConfig } from '@/settings'

const isAndroid = (agent: string) => /Android|Linux/.test(agent)
const isApple = (agent: string) => /\(i[^;]+;( U;)? CPU.+Mac OS X/.test(agent)

/** Where a browser leads to: to open the app, and to get it. */
export function deviceOf(agent: string) {
  const home = `${appConfig.homeUrl}home`
  const onApple = !isAndroid(agent) && isApple(agent)
  return {
    isInWeChat: /micromessenger/i.test(agent),
    // On iPhones the banner at the top opens the app.
    openUrl: onApple ? '#' : home,
    downloadUrl: onApple ? appConfig.appStoreUrl : home,
  }
}

/** Only what the app itself has stored may be shown: everything else could be anybody's. */
export const isStored = (address: string) => address.startsWith(new URL(`${appConfig.oss}/`, location.href).href)
