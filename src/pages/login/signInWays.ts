/** Compares part by part; missing parts count as 0. */
function isAtLeast(version: string, least: string): boolean {
  const [own, other] = [version, least].map((text) => text.split('.').map((part) => Number.parseInt(part, 10) || 0))
  for (let i = 0; i < 3; i++) {
    const difference = (own?.[i] ?? 0) - (other?.[i] ?? 0)
    if (difference !== 0) return difference > 0
  }
  return true
}

/** Apple signs people in since iOS 13. The sandbox offers it on a desktop too, which passes for any phone. */
export function hasAppleSignIn({ platform, osVersion = '' }: { platform?: string; osVersion?: string }, sandbox: boolean): boolean {
  return platform ? platform === 'ios' && isAtLeast(osVersion, '13.0.0') : sandbox
}
