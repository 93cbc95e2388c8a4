import { loadPage as fetchPage, storageLoaded } from './first'
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from '@/App.vue'
import { isFramedByOthers, offerOwnWindow } from '@/platform/frames'
import { installInputListeners } from '@/platform/userInput'
import { fetchLater, whenNetworkIdle } from '@/platform/lazyCode'
import { appMoves, onMiddleButton } from '@/platform/pages'
import { withheldPages } from '@/platform/pages/address'
import { recreatePages } from '@/platform/pages/stack'
import { startPages } from '@/platform/pages/start'
import { restartApp } from '@/platform/phone'
import { reportError } from '@/platform/reports'
import { retryBrokenPictures } from '@/platform/pictures'
import { flushStorage, onLateDatabase, onOtherSignIn, setStorage } from '@/platform/storage'
import { holdsTapOn } from '@/platform/taps'
import type { PagePath } from '@/routes'
import { sandbox } from '@/settings'
import { persistStores, restoreStores } from '@/store/persist'
import { isSignedIn } from '@/utils/account'
import { setTokenRenewal } from './serve/request'
import { checkAccount } from './services/account'
import { startReports } from './services/reports'
import './look/tokens.css'
import './look/base.css'
import HomePage from '@/pages/appHome/index.vue'

/** The home page is included in the main bundle, because it is nearly always the first page. */
const loadPage = async (path: PagePath) => (path === 'pages/appHome/index' ? HomePage : fetchPage(path))

const fetchLaunchCode = () => fetchLater(() => import('./services/launch'))

/**
 * Runs when the stored data became readable only after the start. Restores the stores and renders the pages again for the
 * signed-in user.
 */
async function restoreLateData() {
  restoreStores()
  checkAccount()
  if (!isSignedIn()) return
  recreatePages(withheldPages())
  const { resumeSignIn } = await fetchLaunchCode()
  await resumeSignIn()
}

async function start() {
  if (isFramedByOthers()) return offerOwnWindow()
  startReports()
  onOtherSignIn(() => void restartApp())
  retryBrokenPictures()
  installInputListeners()
  await storageLoaded
  // For the walks: to sign in without typing, to open pages that no link may open, and to tap only when the app accepts taps.
  if (sandbox) Object.assign(globalThis, { setStorage, flushStorage, openPage: appMoves.open, holdsTapOn })
  const app = createApp(App).use(createPinia().use(persistStores))
  app.config.errorHandler = (error) => reportError(error)
  checkAccount()
  onMiddleButton(() => void appMoves.open('/pages/publish/index'))
  onLateDatabase(() => void restoreLateData())
  setTokenRenewal((refused) =>
    import('./services/launch/tokens').then(
      ({ replaceToken }) => replaceToken(refused),
      () => undefined,
    ),
  )
  const firstPage = startPages(loadPage)
  app.mount('#app')
  await firstPage
  await whenNetworkIdle()
  // Starts chats, token renewal and links from outside, which no page needs for its first render.
  const { onLaunch } = await fetchLaunchCode()
  onLaunch()
}

void start()
