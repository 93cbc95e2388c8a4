import { appConfig } from '@/settings'

const isAndroid = (agent: string) => /Android|Linux/.test(agent)
const isApple = (agent: string) => /\(i[^;]+;( U;)? CPU.+Mac OS X/.test(agent)

/** Addresses to open and to download the app on this device. */
export function deviceOf(agent: string) {
  const home = `${appConfig.homeUrl}home`
  const onApple = !isAndroid(agent) && isApple(agent)
  return {
    isInWeChat: /micromessenger/i.test(agent),
    // iPhones open the app through the banner at the top of the page.
    openUrl: onApple ? '#' : home,
    downloadUrl: onApple ? appConfig.appStoreUrl : home,
  }
}

/**
 * True for addresses in the app's own object store. Posters from other servers must not be shown, because anyone could have made
 * them.
 */
export const isStored = (address: string) => address.startsWith(new URL(`${appConfig.oss}/`, location.href).href)
