import type { Moves } from '@/platform/pages'
import { useUserStore } from '@/store/user'
import { globalData, type AdDisplayRecord, type PopViewAd, type PopViewKey } from '@/utils/globalData'

/** How often an advert may show. */
const PopMode = { limited: 0, daily: 1, always: 2 } as const

export type { PopViewAd }

interface AdLimit {
  popMode?: number | string
  popFrequency?: number | string
}

const today = () => new Date().toDateString()

/** Whether an advert's limit lets it show once more. */
export function isAdDue({ popMode, popFrequency }: AdLimit, shown: AdDisplayRecord | undefined): boolean {
  if (!shown || Number(popMode) === PopMode.always) return true
  if (Number(popMode) === PopMode.daily) return shown.lastPopDate !== today()
  return Number(popMode) === PopMode.limited && (shown.popFrequency || 1) < Number(popFrequency)
}

/** An advert that waits already, from an earlier visit to the home page, waits once. */
export function queuePopView(advert: PopViewAd): void {
  const { showPopView } = globalData
  const others = showPopView[advert.route].filter(({ pathname }) => pathname !== advert.pathname)
  showPopView[advert.route] = [...others, advert]
}

function count({ mode, type }: PopViewAd): AdDisplayRecord {
  if (mode === PopMode.always) return { popFrequency: 1, lastPopDate: '' }
  return mode === PopMode.limited || mode === PopMode.daily ? { popFrequency: (type.popFrequency ?? 0) + 1, lastPopDate: today() } : type
}

/** Shows the adverts that wait for a place, all on one page. For a place's page to call once it is there. */
export async function toShowPopView(page: Moves, key: PopViewKey): Promise<void> {
  const { showPopView } = globalData
  const adverts = showPopView[key]
  if (adverts.length === 0) return
  // Taken out first, so that a second call finds none; back again when the page does not open.
  showPopView[key] = []
  const opened = await page.open('/pages/popView/index', {
    showAds: adverts.map(({ pathname, adEvent }) => ({ adImg: pathname, adEvent })),
  })
  if (!opened) return void (showPopView[key] = [...adverts, ...showPopView[key]])
  const store = useUserStore()
  for (const advert of adverts) store.setSwiperImgUrlsWithPath(key, advert.pathname, count(advert))
}
