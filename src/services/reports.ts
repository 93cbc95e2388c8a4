import { topPage } from '@/platform/pages'
import { describeReports, reportError } from '@/platform/reports'
import { onStrayError } from '@/platform/system'
import { currentUserId } from '@/utils/account'

/** Reports uncaught errors with only the user's id and the route, because records and queries contain private data. */
export function startReports() {
  describeReports(() => ({ userId: currentUserId(), route: topPage()?.route }))
  onStrayError((error) => reportError(error))
}
