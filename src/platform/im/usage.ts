import { settings } from '@/settings'
import { kits } from './index'

/** Reports to the configured address that a screen of the chat kit has opened. Fails silently. */
export function trackKitInit(component: string) {
  const { options, version: imVersion } = kits.$UIKitNIM ?? {}
  if (!settings.kitReports || !options?.appkey) return
  const report = {
    event: 'init',
    payload: {},
    appKey: options.appkey,
    version: '1.1.0',
    component,
    imVersion,
    platform: 'web',
    channel: 'browser',
  }
  try {
    navigator.sendBeacon(settings.kitReports, JSON.stringify(report))
  } catch {
    // The configured address is invalid.
  }
}
