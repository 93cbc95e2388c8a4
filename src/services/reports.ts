import { topPage } from '@/platform/pages'
import { describeReports, reportError } from '@/platform/reports'
import { onStrayError } from '@/platform/system'
import { currentUserId } from '@/utils/account'

/** Reports what the app's code leaves uncaught. Who met it and where is an id and a route: records and queries hold what is private. */
export function startReports() {
  describeReports(() => ({ userId: currentUserId(), route: topPage()?.route }))
  onStrayError((error) => reportError(error))
}
