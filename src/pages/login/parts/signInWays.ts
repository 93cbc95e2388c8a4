import { compareVersion } from '@/utils/appVersion'

/** iOS has sign-in with Apple since version 13. The sandbox also offers it on a desktop, which has no `platform`. */
export function hasAppleSignIn({ platform, osVersion }: { platform?: string; osVersion?: string }, sandbox: boolean): boolean {
  return platform ? platform === 'ios' && compareVersion(osVersion, '13') >= 0 : sandbox
}
