import { sendRequest } from '@/platform/http'
import { getStorage } from '@/platform/storage'
import { systemInfo } from '@/platform/system'
import { settings } from '@/settings'

/** A URL that opens this app's page in an app store. */
export interface AppStoreScheme {
  enable?: boolean
  /** Stores with a higher priority are tried first. */
  priority?: number
  scheme: string
}

/** The newest version, as the server describes it. */
export interface AppVersionInfo {
  /** Users with an older version are asked to update. */
  lastForceVersion?: string | null
  /** Newest version of the whole app. */
  platformVersion?: string | null
  /** Newest version of the resource package. */
  resourceVersion?: string | null
  /** True: install the update without asking. When the field is absent, no update is offered. */
  is_silently?: boolean | number | null
  isMandatory?: boolean
  /** "wgt": a resource package, which is installed in place. */
  type?: string
  platform?: string
  /** Download URL of the resource package. */
  url?: string
  /** Download URL of the whole app, or of its page in the store. */
  platformUrl?: string
  store_list?: AppStoreScheme[]
  title?: string
  contents?: string
  /** Only the resource package is newer. */
  updateWgt?: boolean
}

/** 1 when the first version is newer, -1 when it is older, 0 for the same. */
export function compareVersion(first?: string | null, second?: string | null): 1 | -1 | 0 {
  const [left, right] = [first, second].map((version) => (version ?? '').split('.').map((part) => Number(part) || 0)) as [
    number[],
    number[],
  ]
  for (let place = 0; place < Math.max(left.length, right.length); place++) {
    const difference = (left[place] ?? 0) - (right[place] ?? 0)
    if (difference !== 0) return difference > 0 ? 1 : -1
  }
  return 0
}

/** Returns the available update, or undefined when the app is up to date or the request failed. */
export async function checkAppVersion(): Promise<AppVersionInfo | undefined> {
  const { platform = '', appVersion } = systemInfo()
  const ask = (token?: string) =>
    sendRequest({
      url: `${settings.apiBase}/api/v2/systemConfig/appVersion?platform=${platform}`,
      method: 'GET',
      headers: { 'content-type': 'application/json', ...(token && { token }) },
    }).catch(() => undefined)
  let reply = await ask(getStorage('token'))
  // The token may be expired. The version can also be read without one.
  if (reply?.status === 403) reply = await ask()
  const newest = (reply?.body as { data?: AppVersionInfo | null } | undefined)?.data
  if (!newest) return undefined
  const isNewer = (version?: string | null) => compareVersion(version, appVersion) > 0
  if (isNewer(newest.lastForceVersion) || isNewer(newest.platformVersion)) return newest
  return isNewer(newest.resourceVersion) ? { ...newest, updateWgt: true } : undefined
}
