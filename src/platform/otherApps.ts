import { sandbox } from '@/settings'
import { playPhone } from './phone'
import { onAppHide, systemInfo } from './system'

// What other apps of the phone are asked to do.

/** Opens an address of another app's own kind. */
function follow(address: string) {
  const link = document.createElement('a')
  link.href = address
  link.click()
}

/** The number in a text that names one. Signs such as "*" and "#" would change the settings of the caller's own line. */
export function readPhoneNumber(text: string | undefined): string | undefined {
  const number = (text ?? '').replace(/[\s()（）-]/g, '')
  return /^\+?\d+$/.test(number) ? number : undefined
}

/** Puts a number into the phone's dialler, where the user calls. False for a text that is none. */
export function dial(text: string | undefined): boolean {
  const number = readPhoneNumber(text)
  if (!number) return false
  if (sandbox) void playPhone().then(({ openDialler }) => openDialler(number))
  else follow(`tel:${number}`)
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

/** Ms that a phone may take to bring another app to the front. */
const patience = 2500

/** Looks a place up in a map. False when the phone has no such app. */
export async function openMap(app: MapApp, place: string): Promise<boolean> {
  if (sandbox) return (await playPhone()).openMap(mapNames[app], place)
  return new Promise((resolve) => {
    const end = (hasLeft: boolean) => {
      clearTimeout(timer)
      stop()
      resolve(hasLeft)
    }
    const stop = onAppHide(() => end(true))
    const timer = setTimeout(end, patience, false)
    follow(mapAddress(app, place, systemInfo().platform))
  })
}
