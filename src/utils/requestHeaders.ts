import { systemInfo } from '@/platform/system'

/** Request headers with the user's token and a description of the phone. */
export function requestHeaders(token: string): Record<string, string> {
  const { deviceBrand, deviceModel, osVersion, platform, appVersion, appVersionCode } = systemInfo()
  const known = { token, deviceBrand, deviceModel, osVersion, platform, appVersion, appVersionCode }
  const headers = Object.entries(known).filter(([, value]) => value !== undefined && value !== '')
  return { 'content-type': 'application/json', ...Object.fromEntries(headers.map(([name, value]) => [name, String(value)])) }
}
