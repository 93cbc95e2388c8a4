import { topPage } from '@/platform/pages'
import { setReportContext, reportError } from '@/platform/reports'
import { onUncaughtError } from '@/platform/system'
import { currentUserId } from '@/utils/account'

/** Reports uncaught errors with only the user's id and the route, because records and queries contain private data. */
export function startReports() {
  setReportContext(() => ({ userId: currentUserId(), route: topPage()?.route }))
  onUncaughtError((error) => reportError(error))
}
