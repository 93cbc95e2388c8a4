import { sandbox } from '@/settings'
import { loadSimulatedPhone } from './phone'
import { onAppHide, systemInfo } from './system'

// Opens other apps of the phone.

/** Opens a link with another app's own scheme. */
function openLink(address: string) {
  const link = document.createElement('a')
  link.href = address
  link.click()
}

/** Extracts a phone number. Rejects "*" and "#", which could change the settings of the user's phone line. */
export function readPhoneNumber(text: string | undefined): string | undefined {
  const number = (text ?? '').replace(/[\s()（）-]/g, '')
  return /^\+?\d+$/.test(number) ? number : undefined
}

/** Opens the phone's dialler with a number; the user makes the call. Returns false when the text is no phone number. */
export function dial(text: string | undefined): boolean {
  const number = readPhoneNumber(text)
  if (!number) return false
  if (sandbox) void loadSimulatedPhone().then(({ openDialler }) => openDialler(number))
  else openLink(`tel:${number}`)
  return true
}

const mapNames = { baidu: '百度地图', amap: '高德地图' } as const
type MapApp = keyof typeof mapNames
export const mapApps = Object.entries(mapNames) as [MapApp, string][]

export function mapAddress(app: MapApp, place: string, platform: 'android' | 'ios' | undefined): string {
  const name = encodeURIComponent(place)
  if (app === 'baidu') return `baidumap://map/geocoder?src=andr.baidu.openAPIdemo&address=${name}`
  return platform === 'ios'
    ? `iosamap://poi?sourceApplication=applicationName&name=${name}&dev=0`
    : `androidamap://poi?sourceApplication=softname&keywords=${name}&dev=0`
}

/** Ms to wait for another app to open. After that it counts as not installed. */
const openTimeoutMs = 2500

/** Shows a place in a map app. Resolves with false when the app isn't installed. */
export async function openMap(app: MapApp, place: string): Promise<boolean> {
  if (sandbox) return (await loadSimulatedPhone()).openMap(mapNames[app], place)
  return new Promise((resolve) => {
    const end = (hasLeft: boolean) => {
      clearTimeout(timer)
      stop()
      resolve(hasLeft)
    }
    const stop = onAppHide(() => end(true))
    const timer = setTimeout(end, openTimeoutMs, false)
    openLink(mapAddress(app, place, systemInfo().platform))
  })
}
