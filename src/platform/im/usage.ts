import { settings } from '@/settings'
import { kits } from './index'

/** Tells whoever counts the use of the chat kit that one of its screens has started. Nothing waits for it, and nobody hears of it when it fails. */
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
    // An address that is none.
  }
}
