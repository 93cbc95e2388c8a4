/*
 * Ties app-wide events to the services behind them. onLaunch registers the handlers and then runs
 * the foreground work once itself; later returns to the front repeat it. Its tasks run side by
 * side, but within showChats the sign-in must be resumed before the launch arguments are opened.
 */
import { kits } from '@/platform/im'
import { onPushClick } from '@/platform/phone'
import { onAppHide, onAppShow, onNetworkChange } from '@/platform/system'
import { toQiyu } from '@/services/customerService'
import { loadConfiguration } from '@/services/remoteConfiguration'
import { getServerOffset } from '@/services/serverDate'
import { resumeSignIn } from '@/services/signIn'
import { loadSports } from '@/services/sports'
import { openServiceBy } from '@/utils/eventUrl'
import { sleep } from '@/utils/timing'
import { openLaunchArguments, openPush } from './links'
import { setupTokenRefresher } from './tokens'

export { resumeSignIn }

const tellBackground = (isBackground: boolean) => kits.$UIKitNIM?.getNIM().offlinePush.updateAppBackground({ isBackground })

async function showChats() {
  await resumeSignIn()
  // Without a chat client, the launch arguments are neither opened nor cleared here, so a later
  // show can still use them.
  if (!kits.$UIKitNIM) return
  tellBackground(false)
  await sleep(1000)
  await openLaunchArguments()
}

/** At the start, and each time the app comes back to the front. Nothing waits for the network. */
function onShow() {
  void setupTokenRefresher()
  void loadConfiguration()
  void getServerOffset()
  void showChats()
}

const onHide = () => tellBackground(true)

/** What runs behind all pages. */
export function onLaunch() {
  openServiceBy(() => void toQiyu())
  onPushClick((message) => void openPush(message))
  onAppShow(onShow)
  onAppHide(onHide)
  // Going offline does nothing.
  onNetworkChange((isOnline) => void (isOnline && resumeSignIn()))
  void loadSports(true)
  onShow()
}
