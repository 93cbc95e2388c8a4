import { loadPage as fetchPage, storageLoaded } from './first'
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from '@/App.vue'
import { isFramedByOthers, offerOwnWindow } from '@/platform/frames'
import { followTouches } from '@/platform/fingers'
import { fetchLater, whenQuiet } from '@/platform/later'
import { appMoves, onMiddleButton } from '@/platform/pages'
import { withheldPages } from '@/platform/pages/address'
import { redrawPages } from '@/platform/pages/stack'
import { startPages } from '@/platform/pages/start'
import { restartApp } from '@/platform/phone'
import { reportError } from '@/platform/reports'
import { mendPictures } from '@/platform/pictures'
import { flushStorage, onLateDisk, onOtherSignIn, setStorage } from '@/platform/storage'
import { holdsTapOn } from '@/platform/taps'
import type { PagePath } from '@/routes'
import { sandbox } from '@/settings'
import { persistStores, restoreStores } from '@/store/persist'
import { isSignedIn } from '@/utils/account'
import { renewTokensBy } from './serve/request'
import { checkAccount } from './services/account'
import { startReports } from './services/reports'
import './look/tokens.css'
import './look/base.css'
import HomePage from '@/pages/appHome/index.vue'

/** Nearly everybody's first page comes with the app, in one file. */
const loadPage = async (path: PagePath) => (path === 'pages/appHome/index' ? HomePage : fetchPage(path))

const fetchShell = () => fetchLater(() => import('./services/shell'))

/** The disk came late: whoever is signed in there finds the app as it would have started. */
async function startOver() {
  restoreStores()
  checkAccount()
  if (!isSignedIn()) return
  redrawPages(withheldPages())
  const { resumeSignIn } = await fetchShell()
  await resumeSignIn()
}

async function start() {
  if (isFramedByOthers()) return offerOwnWindow()
  startReports()
  onOtherSignIn(() => void restartApp())
  mendPictures()
  followTouches()
  await storageLoaded
  // Walks sign in without typing, open what no link may, and tap when a user would.
  if (sandbox) Object.assign(globalThis, { setStorage, flushStorage, openPage: appMoves.open, holdsTapOn })
  const app = createApp(App).use(createPinia().use(persistStores))
  app.config.errorHandler = (error) => reportError(error)
  checkAccount()
  onMiddleButton(() => void appMoves.open('/pages/publish/index'))
  onLateDisk(() => void startOver())
  renewTokensBy((refused) =>
    import('./services/shell/tokens').then(
      ({ replaceToken }) => replaceToken(refused),
      () => undefined,
    ),
  )
  const firstPage = startPages(loadPage)
  app.mount('#app')
  await firstPage
  await whenQuiet()
  // Chats, tokens, links from outside: all that no page needs to stand.
  const { onLaunch } = await fetchShell()
  onLaunch()
}

void start()
