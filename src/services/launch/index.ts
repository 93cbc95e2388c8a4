import { kits } from '@/platform/im'
import { onAppExit } from '@/platform/exit'
import { onPushClick } from '@/platform/phone'
import { setReportContext } from '@/platform/reports'
import { onAppHide, onAppShow, onNetworkChange, systemInfo } from '@/platform/system'
import { toQiyu } from '@/services/customerService'
import { attempt } from '@/serve/request'
import { loadConfiguration } from '@/services/remoteConfiguration'
import { getServerOffset } from '@/services/serverDate'
import { resumeSignIn } from '@/services/signIn'
import { loadSports } from '@/services/sports'
import { setServiceOpener } from '@/utils/eventUrl'
import { sleep } from '@/utils/timing'
import { openLaunchArguments, openPush } from './links'
import { setupTokenRefresher } from './tokens'

export { resumeSignIn }

const tellBackground = (isBackground: boolean) => kits.$UIKitNIM?.getNIM().offlinePush.updateAppBackground({ isBackground })

async function showChats() {
  await resumeSignIn()
  if (!kits.$UIKitNIM) return
  tellBackground(false)
  await sleep(1000)
  await openLaunchArguments()
}

/** Runs at the start and whenever the app returns to the foreground. */
async function onShow() {
  void setupTokenRefresher()
  void showChats()
  // One after the other: browsers open six connections to a host, and requests that the user is waiting for need free ones.
  await attempt(loadConfiguration)
  await getServerOffset()
}

const onHide = () => tellBackground(true)

/** Errors while the app ends are reported without a user. */
const onExit = () => setReportContext(() => ({ userId: 0 }))

// App-wide values, read when they are used.
Object.defineProperties(globalThis, {
  $systemInfo: { configurable: true, get: systemInfo },
  $appVersion: { configurable: true, get: () => systemInfo().appVersion },
})

/** Starts the background work of the app. Call once. */
export function onLaunch() {
  setServiceOpener(() => void toQiyu())
  onPushClick((message) => void openPush(message))
  onAppShow(onShow)
  onAppHide(onHide)
  onAppExit(onExit)
  onNetworkChange((isOnline) => void (isOnline && resumeSignIn()))
  void onShow().then(() => loadSports(true))
}
