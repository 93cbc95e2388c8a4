import { compareVersion } from '@/utils/appVersion'

/** Apple signs people in since iOS 13. The sandbox offers it on a desktop too, which passes for any phone. */
export function hasAppleSignIn({ platform, osVersion }: { platform?: string; osVersion?: string }, sandbox: boolean): boolean {
  return platform ? platform === 'ios' && compareVersion(osVersion, '13') >= 0 : sandbox
}
