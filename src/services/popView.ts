import type { Moves } from '@/platform/pages'
import { useUserStore, type AdDisplayRecord, type PopViewKey } from '@/store/user'

/** How often an advert may show. */
const PopMode = { limited: 0, daily: 1, always: 2 } as const

/** An advert that waits for the page of its place. */
export interface PopViewAd {
  route: PopViewKey
  /** Address of the picture; tells adverts apart. */
  pathname: string
  /** For `runEventUrl`. */
  adEvent: string
  /** A `PopMode`. */
  mode: number
  /** How it was shown so far. */
  type: AdDisplayRecord
}

interface AdLimit {
  popMode?: number | string
  popFrequency?: number | string
}

const queues = new Map<PopViewKey, PopViewAd[]>()

const today = () => new Date().toDateString()

/** Whether an advert's limit lets it show once more. */
export function isAdDue({ popMode, popFrequency }: AdLimit, shown: AdDisplayRecord | undefined): boolean {
  if (!shown || Number(popMode) === PopMode.always) return true
  if (Number(popMode) === PopMode.daily) return shown.lastPopDate !== today()
  return Number(popMode) === PopMode.limited && (shown.popFrequency || 1) < Number(popFrequency)
}

/** An advert that waits already, from an earlier visit to the home page, waits once. */
export function queuePopView(advert: PopViewAd): void {
  const others = (queues.get(advert.route) ?? []).filter(({ pathname }) => pathname !== advert.pathname)
  queues.set(advert.route, [...others, advert])
}

function count({ mode, type }: PopViewAd): AdDisplayRecord {
  if (mode === PopMode.always) return { popFrequency: 1, lastPopDate: '' }
  return mode === PopMode.limited || mode === PopMode.daily ? { popFrequency: (type.popFrequency ?? 0) + 1, lastPopDate: today() } : type
}

/** Shows the adverts that wait for a place, all on one page. For a place's page to call once it is there. */
export async function toShowPopView(page: Moves, key: PopViewKey): Promise<void> {
  const adverts = queues.get(key) ?? []
  if (adverts.length === 0) return
  // Taken out first, so that a second call finds none; back again when the page does not open.
  queues.delete(key)
  const opened = await page.open('/pages/popView/index', {
    showAds: adverts.map(({ pathname, adEvent }) => ({ adImg: pathname, adEvent })),
  })
  if (!opened) return void queues.set(key, [...adverts, ...(queues.get(key) ?? [])])
  const store = useUserStore()
  for (const advert of adverts) store.setSwiperImgUrlsWithPath(key, advert.pathname, count(advert))
}
