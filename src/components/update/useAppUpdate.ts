/*
 * Checks for a new version and then installs it silently, offers it to the user, or goes on to the
 * adverts. An accepted offer leads to an app store, a download, a restart or an outside page,
 * depending on the platform and on whether the app can install packages. Downloads move `stage`
 * forward step by step, and a failure returns it to "offered". The refusal time and the tried
 * update are kept in storage, so they outlast a restart.
 */
import { reactive, shallowRef, toRefs } from 'vue'
import { confirm, hideLoading, showLoading, toast } from '@/platform/dialogs'
import { downloadFile } from '@/platform/http'
import type { LocalFile } from '@/platform/localFiles'
import { openAppStore, openOutside } from '@/platform/outside'
import { usePage } from '@/platform/pages'
import { canInstall, installApp, restartApp } from '@/platform/phone'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { systemInfo } from '@/platform/system'
import { appConfig } from '@/settings'
import { showHomePopups } from '@/services/homeAdverts'
import { checkAppVersion, type AppStoreScheme, type AppVersionInfo } from '@/utils/appVersion'
import { createSingleFlight, sleep } from '@/utils/timing'

const day = 86_400_000
const refusalKey = 'userLastRefuseTime'
/** The id of the update that the user has tried in a browser. It is never forced again, whether it worked or not. */
const triedKey = 'triedUpdate'

interface UpdateOffer {
  version: string
  title: string
  notes: string[]
  /** Without a platform there is no update button. */
  platform?: string
  address: string
  /** Addresses of the app in app stores, the preferred one first. */
  stores: string[]
  /**
   * False for a forced update whose id is stored as tried.
   */
  isMandatory: boolean
  id: string
  /** The package replaces the app's files and needs a restart. Other packages go to the phone's installer. */
  isResource: boolean
}

const addressOf = ({ updateWgt, url = '', platformUrl = '' }: AppVersionInfo) => (updateWgt ? url : platformUrl)
const priorityOf = ({ priority }: AppStoreScheme) => Number(priority) || 0

function readOffer(info: AppVersionInfo, device = systemInfo().platform): UpdateOffer {
  const isMandatory = Boolean(info.isMandatory)
  // A missing part becomes the text "undefined". That does no harm, as the id is only compared
  // with an earlier one built the same way.
  const id = `${info.platformVersion} ${info.resourceVersion}`
  return {
    version: info.platformVersion ?? info.resourceVersion ?? '',
    title: info.title ?? '发现新版本',
    notes: (info.contents ?? '').split(/\r?\n/),
    // A forced update must have an update button: otherwise the user is locked out.
    platform: info.platform || (isMandatory ? (device ?? 'android') : undefined),
    address: addressOf(info),
    stores: (info.store_list ?? [])
      .filter(({ enable }) => enable)
      .sort((a, b) => priorityOf(b) - priorityOf(a))
      .map(({ scheme }) => scheme),
    isMandatory: isMandatory && getStorage(triedKey) !== id,
    id,
    isResource: info.type === 'wgt',
  }
}

/**
 * Shared by all users of this module, so that later checks don't install the same package again
 * before a restart. It is set only after success, so a failed attempt can be repeated.
 */
let installedSilently = ''

const installSilently = createSingleFlight(async (address: string) => {
  if (!canInstall || !address || address === installedSilently) return
  const file = await downloadFile(address).catch(() => undefined)
  if (!file || !(await installApp(file))) return
  installedSilently = address
  if (await confirm({ title: '更新提示', content: '新版本已就绪，请重启应用查看', showCancel: false })) await restartApp()
})

type Stage = 'offered' | 'downloading' | 'downloaded' | 'installing' | 'installed'

/** Offers and installs new versions of the app. `refusalDays`: days after a refusal in which only forced updates are offered. */
export function useAppUpdate(refusalDays: number) {
  const page = usePage()
  const offer = shallowRef<UpdateOffer>()
  const state = reactive({ stage: 'offered' as Stage, loaded: 0, total: 0 })
  let refusedAt = Number(getStorage(refusalKey)) || 0
  let showsPopupsAfter = false
  let file: LocalFile | undefined

  const showPopups = () => showHomePopups(page, () => offer.value !== undefined)

  async function check(isStart = false) {
    // With 7 refusal days, the rest lasts 604,800,000 ms from the refusal.
    const isResting = refusedAt + refusalDays * day > Date.now()
    if (refusedAt && !isResting) {
      removeStorage(refusalKey)
      refusedAt = 0
    }
    const info = await checkAppVersion()
    const found = info && readOffer(info)
    // During the rest, silent updates wait too, unless they are forced.
    if (!found || info.is_silently === undefined || info.is_silently === null || (isResting && !found.isMandatory)) {
      if (isStart) await showPopups()
    } else if (info.is_silently) {
      await installSilently(addressOf(info))
    } else {
      offer.value = found
      showsPopupsAfter = isStart
    }
  }

  function close() {
    // Cleared before the adverts are requested, because they get a function that reads whether an
    // offer is open.
    offer.value = undefined
    refusedAt = Date.now()
    setStorage(refusalKey, refusedAt)
    if (showsPopupsAfter) void showPopups()
    // A second `close` must not bring the adverts up again.
    showsPopupsAfter = false
  }

  async function download(address: string) {
    state.stage = 'downloading'
    // Progress is copied straight into `state`, and a failed download becomes undefined.
    file = await downloadFile(address, { onProgress: (progress) => Object.assign(state, progress) }).catch(() => undefined)
    Object.assign(state, { stage: file ? 'downloaded' : 'offered', loaded: 0, total: 0 })
    if (!file) toast('更新失败，请重新下载')
  }

  const update = createSingleFlight(async () => {
    if (!offer.value || state.stage !== 'offered') return
    const { platform, address, stores, isResource, id } = offer.value
    // Stored before any of the steps below, as a restart may end this code.
    if (!canInstall) setStorage(triedKey, id)
    if (platform === 'ios') {
      // The configured store address is tried only if the offered one doesn't open.
      if (!(await openAppStore(address)) && !(await openAppStore(appConfig.appStoreUrl))) toast('无法打开应用商店')
      return
    }
    // The first store that opens ends the update; the download is for when none does.
    for (const store of stores) if (await openAppStore(store)) return
    if (canInstall) await download(address)
    else if (isResource) await restartApp()
    else if (!openOutside(address)) toast('无法打开下载地址')
  })

  async function install() {
    if (!file || !offer.value || state.stage !== 'downloaded') return
    const { isResource, isMandatory } = offer.value
    state.stage = 'installing'
    const isInstalled = await installApp(file).catch(() => false)
    // Only resource packages wait for a restart. After others, the stage returns to "offered", so
    // the user can start the update again.
    state.stage = isInstalled && isResource ? 'installed' : 'offered'
    if (!isInstalled) toast('更新失败，请重新下载')
    // An optional update stops here at "installed" until `restart` is called; a forced one
    // restarts by itself after a second.
    if (state.stage !== 'installed' || !isMandatory) return
    showLoading('安装成功，正在重启……', { mask: true })
    await sleep(1000)
    hideLoading()
    await restartApp()
  }

  // `toRefs` keeps the stage and progress reactive when callers destructure the result.
  return { offer, ...toRefs(state), check, close, update, install, restart: restartApp }
}
