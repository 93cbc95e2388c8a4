import '@/platform/refusedStorage'
import { addressedPage, requestEarly, fetchPicture } from '@/platform/earlyRequests'
import { getStorage, loadStorage } from '@/platform/storage'
import type { PagePath } from '@/routes'
import type { AuctionDetail } from '@/serve/auction'
import type { SystemBanner } from '@/serve/home'
import { settings } from '@/settings'
import { bannerPicture, picturesOf, thumbnail } from '@/utils/images'
import { requestHeaders } from '@/utils/requestHeaders'

// Runs before the rest of the app has loaded (see `vite.config.ts`), so its imports must stay small. It preloads the first
// page's code and largest picture, which would otherwise load last.

export const storageLoaded = loadStorage()

async function requestData<Data>(path: string, token = ''): Promise<Data | undefined> {
  const reply = await requestEarly(settings.apiBase + path, requestHeaders(token))
  return (reply as { data?: Data } | undefined)?.data
}

/** The banner is the same for all users, so no token is needed. */
async function preloadBanner() {
  const banner = (await requestData<{ systemBanner?: SystemBanner[] }>('/api/v2/systemConfig/systemBanner'))?.systemBanner?.[0]
  if (banner) fetchPicture(bannerPicture(banner.bannerImg))
}

async function preloadAuction(auctionItemId: number) {
  await storageLoaded
  const auction = await requestData<AuctionDetail>(`/api/v2/auction/detail?auctionId=${auctionItemId}`, getStorage('token'))
  const picture = picturesOf(auction?.imgs)[0]
  if (picture) fetchPicture(thumbnail(picture))
}

/** Most links open auctions, so their page loads without `pageFiles`, the list of all pages' files. */
export const loadPage = async (path: PagePath) =>
  path === 'pages/auction/index' ? (await import('./pages/auction/index.vue')).default : (await import('./pageFiles')).loadPage(path)

const { path, query } = addressedPage()
if (!path || path === 'pages/appHome/index') void preloadBanner()
else {
  // Errors are ignored here: `startPages` loads the page again and shows them.
  void loadPage(path as PagePath).catch(() => undefined)
  if (path === 'pages/auction/index') void preloadAuction(Number(query.auctionItemId))
}
