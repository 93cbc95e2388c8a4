import { settings } from '@/settings'
import { MissingCode } from './files'
import { systemInfo } from './system'

interface Whereabouts {
  userId: number
  route?: string
}

let describe: () => Partial<Whereabouts> = () => ({})

/** What every report says besides the fault: who uses the app, and where. */
export function describeReports(by: () => Whereabouts) {
  describe = by
}

/** A record that was thrown may hold what is private. Only its message leaves. */
function readFault(error: unknown): { message: string; stack?: string } {
  if (error instanceof Error) return { message: error.message, stack: error.stack }
  const message: unknown = typeof error === 'object' && error !== null && 'message' in error ? error.message : error
  return { message: typeof message === 'string' ? message : `A ${typeof error} was thrown` }
}

const reported = new Set<string>()

/**
 * To the error service of the deployment, if it has one; else to the console.
 * What goes wrong again with every frame is reported once. `part`: what it has cost, when that was less than the page.
 */
export function reportError(error: unknown, part?: string) {
  if (error instanceof MissingCode) return
  const fault = readFault(error)
  const values = { ...describe(), part }
  console.error(error instanceof Error ? error : fault.message, values)
  const name = `${fault.message}\n${fault.stack}`
  if (!settings.errorService || reported.has(name)) return
  reported.add(name)
  navigator.sendBeacon(settings.errorService, JSON.stringify({ time: Date.now(), version: systemInfo().appVersion, ...fault, values }))
}
