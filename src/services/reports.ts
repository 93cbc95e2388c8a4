import { topPage } from '@/platform/pages'
import { describeReports, reportError } from '@/platform/phone'
import { getStorage } from '@/platform/storage'
import { onStrayError } from '@/platform/system'
import type { StoredUserInfo } from '@/serve/user'
import { readJson } from '@/utils/query'

/** Reports what the app's code leaves uncaught, with who met it and where. */
export function startReports() {
  describeReports(() => {
    const user = readJson<StoredUserInfo>(getStorage('userInfo'))
    return { user: user && { ...user, id: user.userId }, route: topPage()?.fullPath }
  })
  onStrayError((error) => reportError(error))
}
