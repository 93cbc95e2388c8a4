import { nextTick } from 'vue'
import { topPage, type Moves } from '@/platform/pages'
import { systemInfo } from '@/platform/system'
import { isSignedIn } from '@/utils/account'
import { asNumber, asRecord, asText, readJson } from '@/platform/records'
import { sleep } from '@/utils/timing'
import { isAdDue, queuePopView, toShowPopView, type PopViewAd } from './popView'
import { useSessionStore } from '@/store/session'
import { useUserStore, type AdDisplayRecord, type PopViewKey } from '@/store/user'

const asHomeAd = asRecord({
  popMode: asNumber,
  popFrequency: asNumber,
  /** Unix seconds. */
  startTime: asNumber,
  endTime: asNumber,
  adEvent: asText,
  showDevices: asText,
  showPage: asText,
})

type Shown = Record<PopViewKey, Record<string, AdDisplayRecord>>

/**
 * Parses an advert: a picture's URL, "?data=" and a JSON record. Returns undefined if the advert is invalid, is meant for another
 * platform, time or page, or was shown often enough.
 */
export function readHomeAdvert(text: string, shown: Shown, now = Date.now(), platform = systemInfo().platform): PopViewAd | undefined {
  const at = text.indexOf('?')
  const pathname = text.slice(0, Math.max(0, at)).replace(/\n/g, '').trim()
  const data = text.slice(at).split('data=').slice(1).join('data=')
  const end = data.lastIndexOf('}')
  const entry = readJson(end < 0 ? data : data.slice(0, end + 1), asHomeAd)
  if (!pathname || !entry) return undefined

  const { showDevices = 'all', showPage = 'tabHome', startTime, endTime, adEvent = '' } = entry
  const otherPlatform = platform === 'ios' ? 'android' : platform === 'android' ? 'ios' : undefined
  const seconds = Math.floor(now / 1000)
  if (showDevices === otherPlatform || !Object.hasOwn(shown, showPage)) return undefined
  if ((startTime && seconds < startTime) || (endTime && seconds > endTime)) return undefined

  const route = showPage as PopViewKey
  const record = shown[route][pathname]
  if (!isAdDue(entry, record)) return undefined
  return { route, pathname, adEvent, mode: Number(entry.popMode), type: record ?? {} }
}

async function showBroadcast(page: Moves) {
  const session = useSessionStore()
  const [message] = session.broadcastMsgs
  if (!message || message.id === session.showBroadcastMsgsId) return
  await sleep(200)
  if (await page.open('/pages/popView/index', { msg: message })) session.setBroadcastMsgsId(message.id)
}

/**
 * Call once per start. Shows the adverts that are due, or the newest broadcast if there are none. `isCovered`: true while
 * something covers the page; then nothing is shown.
 */
export async function showHomePopups(page: Moves, isCovered: () => boolean): Promise<void> {
  if (!isSignedIn()) return
  await sleep(200)
  await nextTick()
  if (isCovered()) return
  const { appKVConfig, swiperImgUrlsWithPath } = useUserStore()
  const { appHomeAd } = appKVConfig
  if (!appHomeAd || typeof appHomeAd !== 'string') return showBroadcast(page)
  // The user has already opened another page.
  if (topPage()?.route !== 'pages/appHome/index') return
  for (const text of appHomeAd.split(';')) {
    const advert = readHomeAdvert(text, swiperImgUrlsWithPath)
    if (advert) queuePopView(advert)
  }
  await toShowPopView(page, 'tabHome')
}
