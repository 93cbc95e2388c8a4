import type { Moves } from '@/platform/pages'
import { useUserStore } from '@/store/user'
import { globalData, type AdDisplayRecord, type PopViewAd, type PopViewKey } from '@/utils/globalData'

/** Limits how often an advert is shown. */
const PopMode = { limited: 0, daily: 1, always: 2 } as const

export type { PopViewAd }

interface AdLimit {
  popMode?: number | string
  popFrequency?: number | string
}

const today = () => new Date().toDateString()

/** True when the advert may be shown once more. */
export function isAdDue({ popMode, popFrequency }: AdLimit, shown: AdDisplayRecord | undefined): boolean {
  if (!shown || Number(popMode) === PopMode.always) return true
  if (Number(popMode) === PopMode.daily) return shown.lastPopDate !== today()
  return Number(popMode) === PopMode.limited && (shown.popFrequency || 1) < Number(popFrequency)
}

/** Queues an advert for its page. An advert that is already queued is replaced. */
export function queuePopView(advert: PopViewAd): void {
  const { showPopView } = globalData
  const others = showPopView[advert.route].filter(({ pathname }) => pathname !== advert.pathname)
  showPopView[advert.route] = [...others, advert]
}

function countDisplay({ mode, type }: PopViewAd): AdDisplayRecord {
  if (mode === PopMode.always) return { popFrequency: 1, lastPopDate: '' }
  return mode === PopMode.limited || mode === PopMode.daily ? { popFrequency: (type.popFrequency ?? 0) + 1, lastPopDate: today() } : type
}

/** Shows all queued adverts of a page together. Called by that page when it is shown. */
export async function toShowPopView(page: Moves, key: PopViewKey): Promise<void> {
  const { showPopView } = globalData
  const adverts = showPopView[key]
  if (adverts.length === 0) return
  // Clear the queue first, so that a second call finds nothing. Restored below if the page doesn't open.
  showPopView[key] = []
  const opened = await page.open('/pages/popView/index', {
    showAds: adverts.map(({ pathname, adEvent }) => ({ adImg: pathname, adEvent })),
  })
  if (!opened) return void (showPopView[key] = [...adverts, ...showPopView[key]])
  const store = useUserStore()
  for (const advert of adverts) store.setSwiperImgUrlsWithPath(key, advert.pathname, countDisplay(advert))
}
