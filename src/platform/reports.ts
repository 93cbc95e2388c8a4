import { settings } from '@/settings'
import { MissingCode } from './codeFiles'
import { systemInfo } from './system'

interface ReportContext {
  userId: number
  route?: string
}

let readContext: () => Partial<ReportContext> = () => ({})

/** Sets the function that adds the user and the current page to each report. */
export function setReportContext(by: () => ReportContext) {
  readContext = by
}

/** Reports only the message of a thrown record, which may contain private data. */
function readFault(error: unknown): { message: string; stack?: string } {
  if (error instanceof Error) return { message: error.message, stack: error.stack }
  const message: unknown = typeof error === 'object' && error !== null && 'message' in error ? error.message : error
  return { message: typeof message === 'string' ? message : `A ${typeof error} was thrown` }
}

const reported = new Set<string>()

/**
 * Sends an error to the configured error service, and always to the console. Each error is sent only once, even if it
 * recurs with every frame. `part` names the failed part when the rest of the page still works.
 */
export function reportError(error: unknown, part?: string) {
  if (error instanceof MissingCode) return
  const fault = readFault(error)
  const values = { ...readContext(), part }
  console.error(error instanceof Error ? error : fault.message, values)
  const name = `${fault.message}\n${fault.stack}`
  if (!settings.errorService || reported.has(name)) return
  reported.add(name)
  navigator.sendBeacon(settings.errorService, JSON.stringify({ time: Date.now(), version: systemInfo().appVersion, ...fault, values }))
}
